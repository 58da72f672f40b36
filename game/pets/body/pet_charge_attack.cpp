#include "game/pets/body/pet_charge_attack.h"

#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/brain/body_area.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/model/npc_animator.h"

namespace pets {

using engine::Node;
using engine::Vec3;

void PetChargeAttack::ChargeSettings::Fields(engine::Archive& a) {
  a("MinDistance", MinDistance)("TriggerDistance", TriggerDistance)("Overshoot", Overshoot)("Speed", Speed);
  a("Acceleration", Acceleration)("HitRadius", HitRadius)("Damage", Damage)("RagdollForce", RagdollForce);
  a("Cooldown", Cooldown)("MaxDuration", MaxDuration);
}

void PetChargeAttack::OnCreated() {
  const int pushers = core::TagsLayers::LayerIndex(core::TagsLayers::VehiclesRagdollDamage);
  for (engine::Collider* collider : GetNode().GetBelow<engine::Collider>(true)) {
    if (!collider->IsTrigger() && collider->GetNode().layer == pushers)
      _ragdollPushers.emplace_back(*collider);
  }
}

void PetChargeAttack::Initialize(engine::LayerMask targetLayers, EnemyTest isEnemy) {
  _targetLayers = targetLayers;
  _isEnemy = std::move(isEnemy);
}

void PetChargeAttack::UpdateFrame(Node* target) {
  if (_isCharging) return Charge();
  _brain.combat.attackTimer = 0;  // the brain never bites by itself
  if (!target) return SetHolding(false);
  const bool canCharge = CanCharge(*target);
  SetHolding(canCharge);
  if (canCharge && engine::TheClock().Time() >= _nextChargeTime) Begin(*target);
}

bool PetChargeAttack::CanCharge(const Node& target) const {
  const engine::NavAgent& agent = _brain.Agent();
  const Vec3 from = GetNode().Position(), to = target.Position();
  const float distance = engine::FlatDistance(from, to);
  if (!agent.IsActive() || _brain.IsDead() || distance < _settings.MinDistance ||
      distance > _settings.TriggerDistance)
    return false;
  engine::NavHit edge;
  return !engine::TheNavigation().Raycast(from, to, agent.agentType, agent.areaMask, &edge) ||
         engine::FlatDistance(edge.position, to) <= _settings.HitRadius;
}

void PetChargeAttack::Begin(const Node& target) {
  engine::NavAgent& agent = _brain.Agent();
  const Vec3 from = GetNode().Position(), way = (target.Position() - from).Flat();
  const Vec3 direction = way.Length() > CloseRange ? way.Normalized() : GetNode().Forward();
  Vec3 destination = target.Position() + direction * _settings.Overshoot;
  engine::NavHit edge;
  if (engine::TheNavigation().Raycast(from, destination, agent.agentType, agent.areaMask, &edge))
    destination = edge.position;
  _savedAgent = {agent.speed, agent.acceleration, agent.stoppingDistance, agent.autoBraking, agent.avoidance};
  _brain.SetEnabled(false);
  agent.speed = _settings.Speed, agent.acceleration = _settings.Acceleration;
  agent.stoppingDistance = 0;
  agent.autoBraking = false;
  agent.avoidance = engine::NavAvoidance::None;
  SetHolding(false);
  agent.SetStopped(false);
  for (auto& pusher : _ragdollPushers) {
    if (pusher) pusher->SetTrigger(true);
  }
  _isCharging = true;
  if (!agent.SetDestination(destination)) return Cancel();
  _startTime = engine::TheClock().Time();
  _hitTargets.clear();
}

void PetChargeAttack::Charge() {
  const engine::NavAgent& agent = _brain.Agent();
  if (!agent.IsActive() || !agent.IsOnMesh() || _brain.IsDead()) return Cancel();
  _brain.Animator().SetSpeed(agent.Velocity().Length());  // the brain sleeps meanwhile
  HitEnemies();
  const float time = engine::TheClock().Time() - _startTime;
  const bool hasArrived = time > PathWaitTime && !agent.IsPathPending() &&
                          (!agent.HasPath() || agent.RemainingDistance() <= ArrivalDistance);
  const bool isStuck = time > StuckGraceTime && agent.Velocity().Length() < StuckSpeed;
  if (hasArrived || isStuck || time >= _settings.MaxDuration) Cancel();
}

void PetChargeAttack::HitEnemies() {
  std::array<engine::Found, OverlapBufferSize> found;
  const int count =
      engine::ThePhysics().OverlapSphere(GetNode().Position() + Vec3::Up() * HitHeight, _settings.HitRadius,
                                         _targetLayers, found, engine::Triggers::Include);
  for (int i = 0; i < count; ++i) {
    const Node* node = found[size_t(i)].node;
    const auto* area = node ? node->GetComponent<npc::BodyArea>() : nullptr;
    npc::NpcBrain* brain = area ? area->Brain() : node ? node->GetInParents<npc::NpcBrain>() : nullptr;
    if (!brain || brain == &_brain || brain->IsDead() || _hitTargets.contains(brain)) continue;
    if (_isEnemy && !_isEnemy(brain->GetNode())) continue;
    _hitTargets.insert(brain);
    brain->Damage(_settings.Damage, npc::TargetType::None, &GetNode(), _settings.RagdollForce);
  }
}

void PetChargeAttack::Cancel() {
  SetHolding(false);
  if (!_isCharging) return;
  _isCharging = false;
  _nextChargeTime = engine::TheClock().Time() + _settings.Cooldown;
  _hitTargets.clear();
  engine::NavAgent& agent = _brain.Agent();
  agent.speed = _savedAgent.Speed, agent.acceleration = _savedAgent.Acceleration;
  agent.stoppingDistance = _savedAgent.StoppingDistance;
  agent.autoBraking = _savedAgent.AutoBraking;
  agent.avoidance = _savedAgent.Avoidance;
  for (auto& pusher : _ragdollPushers) {
    if (pusher) pusher->SetTrigger(false);
  }
  if (!agent.IsEnabled()) return;
  _brain.SetEnabled(true);
  if (agent.IsActive() && agent.IsOnMesh()) agent.ResetPath();
}

void PetChargeAttack::SetHolding(bool holds) {
  engine::NavAgent& agent = _brain.Agent();
  if (!agent.IsActive() || !agent.IsOnMesh()) {
    _isHolding = false;
    return;
  }
  if (holds && !_isHolding) agent.SetVelocity({});
  if (holds || _isHolding) agent.SetStopped(holds);
  _isHolding = holds;
}

}  // namespace pets
