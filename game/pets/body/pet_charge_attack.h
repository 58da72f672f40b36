#pragma once
// In place of bites: the pet stops before its target, waits for its moment, and dashes through it and past it. Whoever
// fights with the pet calls UpdateFrame.

#include <functional>
#include <set>
#include <vector>

#include "engine/nav/nav_agent.h"
#include "engine/physics/physics.h"

namespace engine {
class Archive;
class Collider;
}  // namespace engine
namespace npc {
class NpcBrain;
}

namespace pets {

class PetChargeAttack : public engine::Component {
 public:
  static constexpr int OverlapBufferSize = 32;
  static constexpr float StuckSpeed = 1, StuckGraceTime = 0.25f;                       // m/s, s
  static constexpr float ArrivalDistance = 0.3f, HitHeight = 0.9f, CloseRange = 0.5f;  // m
  static constexpr float PathWaitTime = 0.1f;                                          // s

  struct ChargeSettings {
    float MinDistance = 0, TriggerDistance = 12;  // m over the ground, within which it charges
    float Overshoot = 6;                          // m past its target
    float Speed = 24, Acceleration = 150;         // m/s, m/s²
    float HitRadius = 1.5f;                       // m
    int Damage = 50, RagdollForce = 100;
    float Cooldown = 6, MaxDuration = 2;  // s
    void Fields(engine::Archive& a);
  };

  PetChargeAttack(npc::NpcBrain& brain, const ChargeSettings& settings)
      : _brain(brain), _settings(settings) {}

  using EnemyTest = std::function<bool(engine::Node&)>;
  void Initialize(engine::LayerMask targetLayers, EnemyTest isEnemy);
  void UpdateFrame(engine::Node* target);
  void Cancel();
  bool IsCharging() const { return _isCharging; }
  bool IsHolding() const { return _isHolding; }  // stands before its target until it may charge

  void OnCreated() override;
  void OnDisabled() override { Cancel(); }

 private:
  struct SavedAgent {
    float Speed = 0, Acceleration = 0, StoppingDistance = 0;
    bool AutoBraking = true;
    engine::NavAvoidance Avoidance = engine::NavAvoidance::High;
  };

  bool CanCharge(const engine::Node& target) const;
  void Begin(const engine::Node& target);
  void Charge();
  void HitEnemies();
  void SetHolding(bool holds);

  npc::NpcBrain& _brain;
  const ChargeSettings _settings;
  std::set<npc::NpcBrain*> _hitTargets;
  std::vector<engine::Ref<engine::Collider>> _ragdollPushers;
  engine::LayerMask _targetLayers = 0;
  EnemyTest _isEnemy;
  SavedAgent _savedAgent;
  float _startTime = 0, _nextChargeTime = 0;  // game time
  bool _isHolding = false, _isCharging = false;
};

}  // namespace pets
