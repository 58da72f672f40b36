#pragma once
// Parts of a body that a crash tears off or shatters. VehicleDamage decides when.

#include <vector>

#include "engine/scene/component.h"

namespace engine {
class AudioSource;
class HingeJoint;
class Material;
class MeshRenderer;
class ParticleSystem;
class RigidBody;
}  // namespace engine

namespace vehicles {

// A hinge that a loose part may hang on. In the part's space; angles in degrees.
struct PartJoint {
  engine::Vec3 hingeAnchor, hingeAxis{1, 0, 0};
  bool useLimits = false;
  float minLimit = 0, maxLimit = 0;
  bool useSpring = false;
  float springTargetPosition = 0, springForce = 0, springDamper = 0;
};

class DetachablePart : public engine::Component {
 public:
  float mass = 0.1f;  // kg; much more and its hinge breaks at once
  float drag = 0, angularDrag = 0.05f;
  float looseForce = -1;  // the impact from which it hangs on a hinge; below 0: never
  float breakForce = 25;  // the impact that tears it off, and what its hinge bears
  std::vector<PartJoint> joints;
  engine::Collider* looseCollider = nullptr;  // on only while it is off the vehicle

  bool detached = false;
  engine::Vec3 displacedAnchor;  // as later blows have bent its hinge

  bool IsHanging() const { return _hinge.IsAlive(); }
  void Detach(bool makeJoint);
  void Reattach();

  void OnCreated() override;
  void OnUpdate() override;

 private:
  void Hang(const PartJoint& joint);
  void Unhinge();

  engine::Ref<engine::RigidBody> _rb, _parentBody;
  engine::Ref<engine::HingeJoint> _hinge;
  engine::Ref<engine::Node> _initialParent;
  engine::Pose _initialLocal;
  engine::Vec3 _initialAnchor;
};

// Beside a renderer.
class ShatterPart : public engine::Component {
 public:
  float breakForce = 5;
  engine::Node* seamKeeper = nullptr;                // a space in which it dents alike with its neighbours
  const engine::Material* brokenMaterial = nullptr;  // without one it is gone
  engine::ParticleSystem* shatterParticles = nullptr;
  engine::AudioSource* shatterSnd = nullptr;
  ShatterPart* twin = nullptr;  // of the two a crash breaks only the nearer: one head lamp goes on shining
  bool shattered = false;

  bool IsSpared(engine::Vec3 blow) const;  // for its twin
  void Shatter();
  void Mend();
  void OnCreated() override;

 private:
  engine::MeshRenderer* _rend = nullptr;
  const engine::Material* _initialMat = nullptr;
  float _shatterTime = 0;
};

}  // namespace vehicles
