#pragma once
// What people's limbs meet of a vehicle. Its own colliders pass through them, or a pedestrian would stop it like a
// post. While it is driven, a kinematic copy follows it and sweeps them away; while it only rolls, a second set on its
// own body lets them push back.

#include <map>
#include <vector>

#include "engine/scene/node.h"

namespace engine {
class RigidBody;
}

namespace vehicles {

class VehicleNpcDamageCollider : public engine::Component {
 public:
  // The colliders at and below `target` are copied; it lies below this component's node.
  explicit VehicleNpcDamageCollider(engine::Node& target) : _target(target) {}

  void SetPassivePhysics(bool passive);
  // Those of the kinematic copy, then those of the passive set; also the ones that are off.
  const std::vector<engine::Ref<engine::Collider>>& GetDamageColliders() const { return _colliders; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { ApplyPhysicsState(); }
  void OnDestroyed() override;
  void OnFixedUpdate() override;
  int UpdateOrder() const override;

 private:
  using Poses = std::map<const engine::Node*, engine::Node*>;  // from a node of the vehicle to its copy

  void BuildKinematic();
  void CopyColliders(Poses& poses) const;
  engine::Node& ClonePose(const engine::Node& source, Poses& poses) const;
  void CopyPose(const engine::Node& source, engine::Node& copy) const;
  void SynchronizeScene();
  void RefreshColliders();
  void ApplyPhysicsState();

  engine::Node& _target;
  engine::Ref<engine::Node> _kinematic;
  engine::Ref<engine::RigidBody> _body;  // of that copy
  engine::Node* _passive = nullptr;
  Poses _poses;  // of the passive set
  std::vector<engine::Ref<engine::Collider>> _colliders;
  bool _teleported = false, _isPassive = false;
};

}  // namespace vehicles
