#pragma once
// What a hit or a blast does besides harm: something breaks, somebody is knocked over, a body is pushed.
// A force is an acceleration for one physics step, whatever the body weighs; only boats take it as it is.

#include <functional>

#include "engine/base/event.h"
#include "engine/math/vec.h"

namespace engine {
class Collider;
class Node;
class RigidBody;
}  // namespace engine
namespace vehicles {
struct VehiclePhysicsTarget;
}

namespace scene {

class IDestructible;

class PhysicsHandler : public engine::Tracked {
 public:
  static constexpr float UnpinPower = 1000, UnpinForceMultiplier = 20;
  static constexpr float PuppetUpwardsModifier = 1, ExplosionUpwardsModifier = 2;
  static constexpr float PuppetExplosionMultiplier = 1, DestructibleExplosionMultiplier = 0.35f;

  // Whatever hits and blasts break is put down to the player, who is asked for each time.
  explicit PhysicsHandler(std::function<engine::Node*()> player) : _player(std::move(player)) {}

  engine::Event<engine::Node* /*actor*/, IDestructible&> OnGameObjectDestroyed;
  void RegisterDestructObject(engine::Node* actor, IDestructible& destructible) {
    OnGameObjectDestroyed(actor, destructible);
  }

  // True when it broke or was pushed.
  bool ProcessHit(engine::Collider* target, float force, engine::Vec3 direction, engine::Vec3 hitPoint);
  bool ProcessHit(const vehicles::VehiclePhysicsTarget& target, float force, engine::Vec3 direction,
                  engine::Vec3 hitPoint);
  void TryExplode(engine::Collider* target, engine::Vec3 source, float maxForce, float radius);
  void TryExplode(const vehicles::VehiclePhysicsTarget& target, engine::Vec3 source, float maxForce,
                  float radius);

  // True when the collider is a limb of somebody.
  static bool TryHitPuppet(engine::Collider* target, engine::Vec3 direction, float force,
                           engine::Vec3 hitPoint);
  bool TryDestruct(engine::Collider* target, float force, engine::Vec3 hitPoint);
  static void TryHitBodyAtPosition(engine::RigidBody& body, float force, engine::Vec3 direction,
                                   engine::Vec3 hitPoint);
  static float GetImpulseScale(const engine::RigidBody& body);
  static engine::Vec3 ClosestPointOnBounds(const engine::RigidBody& body, engine::Vec3 point);

 private:
  std::function<engine::Node*()> _player;
};

}  // namespace scene
