#pragma once
// Things that break, and heavy things that drive on as if nothing had been in their way.

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace engine {
class RigidBody;
}

namespace scene {

class DestructibleMaterial;

class IDestructible {
 public:
  virtual ~IDestructible() = default;
  // True when it is broken afterwards.
  virtual bool Destruct(float force, engine::Vec3 position, engine::Node* actor) = 0;
  virtual bool IsDestroyed() const = 0;
};

class IDestructor {
 public:
  virtual ~IDestructor() = default;
  virtual void Restore() = 0;
};

// Breaks under a blow of its material's force, and is switched off.
class Destructible : public engine::Component, public IDestructible {
 public:
  static constexpr float HeightOffset = 0.3f;  // metres above a contact at which the break is seen
  static inline engine::Event<Destructible&> Spawned, Despawned;

  explicit Destructible(const DestructibleMaterial& material) : destructibleMaterial(material) {}
  const DestructibleMaterial& destructibleMaterial;

  bool Destruct(float force, engine::Vec3 position, engine::Node* actor) override;
  bool IsDestroyed() const override { return _destroyed; }
  engine::Vec3 Blow() const { return _blow; }  // where it was when it broke

  void OnCreated() override { Spawned(*this); }
  void OnDestroyed() override { Despawned(*this); }
  void OnContactEnter(const engine::Contact& contact) override;

 private:
  bool _destroyed = false;
  engine::Vec3 _blow;
};

// Beside a body. Takes back what the collision of this step has done to it.
class Destructor : public engine::Component, public IDestructor {
 public:
  void Restore() override;

  void OnCreated() override;
  void OnFixedUpdate() override;

 private:
  engine::Ref<engine::RigidBody> _rigidbody;
  engine::Vec3 _velocity, _angularVelocity, _position;
  engine::Quat _rotation;
};

}  // namespace scene
