#pragma once
// Below a pet: a vehicle that drives into it hurts it and knocks it back. For that moment it is a falling body; once it
// has landed it walks on where it was going.

#include <optional>
#include <vector>

#include "engine/content/asset.h"
#include "engine/physics/rigid_body.h"
#include "game/core/base/tags_layers.h"

namespace engine {
class BoxCollider;
}
namespace npc {
class NpcBrain;
}

namespace pets {

class PetView;

class PetVehicleCollisionConfig : public engine::Asset {
 public:
  float MinimumImpactSpeed = 1;  // m/s towards the pet
  float DamageMultiplier = 0.1f;
  core::LayerSet TriggerLayers, GroundLayers;
  float SpeedMultiplier = 0.25f;  // of the impact's speed, which it takes along the ground
  float MaximumHorizontalSpeed = 2, UpwardSpeed = 1.8f;  // m/s
  float MinimumDuration = 0.4f, MaximumDuration = 2;  // s until it may have landed, and until it is put back
  float HitCooldown = 1;     // s after a knock-back has begun, and after it has ended
  float RecoveryRadius = 2;  // m
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class PetVehicleTriggerReceiver : public engine::Component {
 public:
  PetVehicleTriggerReceiver(npc::NpcBrain& brain, engine::BoxCollider& trigger)
      : _ai(brain), _triggerCollider(trigger) {}

  void Initialize(const PetVehicleCollisionConfig* config) { _config = config; }
  bool IsKnockedBack() const { return _saved.has_value(); }
  void ResetState();
  void FinishKnockback();
  void TryHit(engine::Collider& other);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFixedUpdate() override;
  void OnTriggerEnter(engine::Collider& other) override { TryHit(other); }
  void OnTriggerStay(engine::Collider& other) override { TryHit(other); }

 private:
  // How things were when it was hit.
  struct SavedState {
    bool BrainEnabled = false, AgentEnabled = false, AgentStopped = false;
    std::optional<engine::Vec3> Destination;  // when it had a path
    engine::Vec3 Position;
    bool BodyColliderEnabled = false, UseGravity = false;
    engine::Freeze Constraints = engine::Freeze::None;
    bool IsContinuous = false;
  };

  void KnockBack(engine::Vec3 direction, float speed, engine::RigidBody& vehicle);
  void RestoreBody();
  bool HasLanded() const;

  npc::NpcBrain& _ai;
  engine::BoxCollider& _triggerCollider;
  const PetVehicleCollisionConfig* _config = nullptr;
  engine::Ref<engine::RigidBody> _body;
  engine::Ref<engine::BoxCollider> _bodyCollider;
  engine::Ref<PetView> _view;
  std::vector<engine::Ref<engine::Collider>> _ignoredVehicleColliders, _switchedOff;
  std::optional<SavedState> _saved;
  float _startedAt = 0, _nextHitTime = 0;  // game time
};

}  // namespace pets
