#include "game/pets/mind/pet_behaviour_controller.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/nav/nav_agent.h"
#include "engine/nav/navigation.h"
#include "engine/scene/node.h"
#include "game/npc/brain/body_area.h"
#include "game/npc/brain/npc_brain.h"
#include "game/pets/body/pet_bot_unit.h"
#include "game/pets/body/pet_charge_attack.h"
#include "game/pets/body/pet_view.h"
#include "game/pets/care/pet_poop_spawner.h"
#include "game/pets/pets_settings.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/unit_damage_receiver.h"
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"
#include "game/weapons/targeting/weapon_follower.h"

namespace pets {

using engine::Node;
using engine::Vec3;
using npc::Behaviour;
using npc::Confidence;
using npc::NpcBrain;

namespace {

constexpr float kNearHim = 2;  // metres

float Now() { return engine::TheClock().Time(); }

// A limb knows its brain, which lies beside it.
NpcBrain* BrainOf(const Node& node) {
  if (auto* area = node.GetComponent<npc::BodyArea>()) return area->Brain();
  return node.GetInParents<NpcBrain>();
}

}  // namespace

// --- life ---

void PetBehaviourController::Initialize(PetBotUnit& unit) {
  Release();
  _petUnit = unit;
  unit.SetAttackReachBonus(_settings.AttackReachBonus);
  unit.SetWanderRadius(_settings.FollowWanderRadius);
  if (PetChargeAttack* charge = unit.View()->ChargeAttack.Get()) {
    charge->Initialize(engine::LayerMask(_settings.LayersTarget.mask),
                       [this](Node& enemy) { return IsChargeVictim(enemy); });
  }
  unit.Brain()->show.usesHitAnimations = false;
  unit.View()->OnPoopSpawnRequested.Add(this, &PetBehaviourController::SpawnPoop);
}

void PetBehaviourController::Release() {
  if (_petUnit && _petUnit->View()) {
    EndCombatMovement();
    _petUnit->View()->OnPoopSpawnRequested.Remove(this, &PetBehaviourController::SpawnPoop);
  }
  _petUnit.Clear(), _weaponFollower.Clear(), _weaponView.Clear(), _defendedTarget.Clear();
  _timer = 0;
  _chase = {};
  _currencyDestination.reset();
  _unreachableUntil.clear();
  _hasWeaponActive = _isArmed = _isBehaviourSuspended = _isHolding = _canSpawnPoop = false;
  _isOwnerAvailable = true;
}

void PetBehaviourController::SetWeapon(weapons::WeaponFollower* follower, vehicles::VehicleWeaponView* view) {
  _weaponFollower = follower, _weaponView = view;
  _isArmed = follower && view;
}

bool PetBehaviourController::CanRun() const { return _petUnit && _isOwnerAvailable && _canRunBehaviour(); }

void PetBehaviourController::SetTemper(bool fierce) {
  _petUnit->SetConfidence(fierce ? Confidence::Foolhardy : Confidence::Brave);
  _petUnit->SetBehaviour(fierce ? Behaviour::Aggressive : Behaviour::Passive);
}

// --- orders ---

void PetBehaviourController::Apply(PetBehaviourMode mode) {
  if (_petUnit && _petUnit->View()) _petUnit->View()->FinishKnockback();
  if (!CanRun()) return Suspend();
  _isBehaviourSuspended = false;
  _currencyDestination.reset();
  _petUnit->ClearState();
  if (mode == PetBehaviourMode::Hold) return SetHolding(true);
  SetHolding(false);
  if (mode == PetBehaviourMode::Aggressive) {
    SetTemper(true);
    _petUnit->SetMovementState(npc::MovementState::Run);
    TryAttackNearestTarget(Scope::Anybody);
  } else {
    SetTemper(false);
    CheckFollowingPosition();
  }
}

void PetBehaviourController::UpdateFrame(PetBehaviourMode mode) {
  _mode = mode;
  if (!_petUnit) return;
  if (_petUnit->View()->IsKnockedBack()) return EndCombatMovement();
  if (!CanRun()) return Suspend();
  ClearTarget();
  RunWeapon();
  MoveInCombat();
  _timer += engine::TheClock().DeltaTime();
  if (_timer < _settings.CheckPositionInterval) return;
  _timer = 0;
  if (mode == PetBehaviourMode::Hold || !CheckFollowingPosition()) return;
  if (mode == PetBehaviourMode::Defend) TryAttackNearestTarget(Scope::AttackersOfPlayer);
  if (mode == PetBehaviourMode::Aggressive) TryAttackNearestTarget(Scope::Anybody);
}

void PetBehaviourController::Suspend() {
  if (_isBehaviourSuspended || !_petUnit || !_petUnit->Brain()) return;
  _hasWeaponActive = false;
  _currencyDestination.reset();
  _isBehaviourSuspended = true;
  EndCombatMovement();
  if (_petUnit->View()->IsKnockedBack() || _petUnit->View()->IsRidden()) return;
  _petUnit->ClearTarget(true);
  _petUnit->DeactivateCombatState();
  _petUnit->SetBehaviour(Behaviour::Passive);
  _petUnit->StopMovement();
}

void PetBehaviourController::CancelCommand() {
  _canSpawnPoop = false;
  _currencyDestination.reset();
  if (!_petUnit || !_petUnit->Brain()) return;
  _isHolding = false;
  EndCombatMovement();
  _petUnit->Brain()->show.StopLoopEmoteAnimation(true);
  _petUnit->ClearTarget(true);
  _petUnit->DeactivateCombatState();
  _petUnit->SetBehaviour(Behaviour::Passive);
  _petUnit->StopMovement();
}

void PetBehaviourController::WanderCurrentPosition() {
  if (!_petUnit) return;
  _petUnit->View()->FinishKnockback();
  _currencyDestination.reset();
  _petUnit->ClearState();
  _petUnit->SetWanderCenter(_petUnit->Position());
  SetTemper(false);
  _petUnit->SetWanderDynamic();
}

void PetBehaviourController::SetHolding(bool holds) {
  if (holds && _isHolding) return _petUnit->StopMovement();
  if (holds == _isHolding) return;
  _isHolding = holds;
  if (holds) {
    _petUnit->SetWanderCenter(_petUnit->Position());
    _petUnit->SetBehaviour(Behaviour::Passive);
    _petUnit->StopMovement();
    _petUnit->Brain()->show.LoopEmoteAnimation(SittingEmoteId);
  } else {
    _petUnit->Brain()->show.StopLoopEmoteAnimation();
    _petUnit->SetWanderDynamic();
  }
}

// --- near the player ---

Vec3 PetBehaviourController::PointAheadOfPlayer() const {
  const Node* player = _playerHandler.GetMovingTransform();
  if (!player) return _petUnit->Position();
  const Vec3 point = player->Position() + player->Forward() * _settings.FrontOffsetPlayer;
  // Behind the wall that he looks at it would be a long way round.
  const engine::NavAgent& agent = _petUnit->Brain()->Agent();
  engine::NavHit feet, wall;
  const bool isCutOff =
      engine::TheNavigation().FindNearest(_playerHandler.GetGroundPosition(), kNearHim, agent.agentType,
                                          agent.areaMask, &feet) &&
      engine::TheNavigation().Raycast(feet.position, point, agent.agentType, agent.areaMask, &wall);
  return isCutOff ? wall.position : point;
}

void PetBehaviourController::RunAhead() {
  _petUnit->ResumeMovement();
  _petUnit->ChangeDestination(PointAheadOfPlayer());
}

// False when it was off the leash.
bool PetBehaviourController::CheckFollowingPosition() {
  constexpr float kAhead = 1;  // m
  const Vec3 position = _petUnit->Position(), player = _playerHandler.GetPosition();
  _petUnit->SetWanderCenter(player);
  const bool isDefending = _defendedTarget && _defendedTarget.Get() == _petUnit->CurrentTarget();
  const float leash = isDefending ? _settings.AttackerSpottingRadius : _settings.RadiusFollowingPlayer;
  if (Vec3::Distance(position, player) > leash) {
    _currencyDestination.reset();
    _petUnit->ClearState();
    SetTemper(false);
    RunAhead();
    return false;
  }
  const Node* body = _playerHandler.GetMovingTransform();
  // Whoever fights or fetches does not turn back for him.
  const bool isBusy = _currencyDestination || _petUnit->CurrentTarget();
  if (body && !isBusy && Vec3::Dot(position - body->Position(), body->Forward()) < kAhead) RunAhead();
  return true;
}

// --- whom it fights ---

// Validates the target of this frame.
void PetBehaviourController::ClearTarget() {
  Node* target = _petUnit->CurrentTarget();
  _hasWeaponActive = false;
  if (!target) return;
  _currencyDestination.reset();
  const bool isItselfOrPlayer = target == _petUnit->Transform() || _playerHandler.IsPlayerAITarget(target);
  NpcBrain* brain = BrainOf(*target);
  auto* receiver = target->GetInParents<scene::UnitDamageReceiver>();
  if (!brain && !receiver && target->Parent() && target->Parent()->Parent())
    brain = target->Parent()->Parent()->GetFirstBelow<NpcBrain>();
  const bool isDead = brain ? brain->IsDead() : receiver && receiver->IsDead();
  if (isItselfOrPlayer || isDead || !_settings.LayersTarget.Contains(target->layer)) return StopAttack();
  _hasWeaponActive = true;
}

// Sellers and the like cannot be killed, so it would bite them for ever.
Node* PetBehaviourController::CombatTargetOf(Node* node) const {
  if (!node) return nullptr;
  Node* target = nullptr;
  if (NpcBrain* brain = BrainOf(*node)) {
    target = brain->IsWorthAShot() ? &brain->GetNode() : nullptr;
  } else if (auto* receiver = node->GetInParents<scene::UnitDamageReceiver>()) {
    target = receiver->IsDead() ? nullptr : &receiver->GetNode();
  }
  if (target == _petUnit->Transform() || _playerHandler.IsPlayerAITarget(target) ||
      _playerHandler.IsRelatesToPlayer(target))
    return nullptr;
  return target;
}

bool PetBehaviourController::IsAttackingPlayer(const Node& target) const {
  const NpcBrain* brain = BrainOf(target);
  return brain && brain->GetCombatState() == npc::CombatState::Active && brain->CurrentTarget() &&
         (_playerHandler.IsPlayerAITarget(brain->CurrentTarget()) ||
          brain->CurrentTarget() == npc::NpcTargets::Player());
}

void PetBehaviourController::TryAttackTarget(Node* node, float mostDistanceFromPlayer, bool defends) {
  if (!node || !CanRun() || _petUnit->View()->IsKnockedBack()) return;
  Node* target = CombatTargetOf(node);
  if (!target || target == _petUnit->CurrentTarget() || IsUnreachable(*target)) return;
  if (Vec3::Distance(target->Position(), _playerHandler.GetPosition()) > mostDistanceFromPlayer) return;
  _defendedTarget = defends ? target : nullptr;
  Attack(*target);
}

void PetBehaviourController::Attack(Node& target) {
  if (!CanRun() || !_petUnit->View()->CanAttack) return;
  _currencyDestination.reset();
  _petUnit->ClearState();
  SetTemper(true);
  if (_isArmed) {
    _petUnit->OverrideCombatTarget(&target);
    _petUnit->RotateToPosition(target.Position(), 1);
    _petUnit->StopMovement();
  } else {
    _petUnit->SetMovementState(npc::MovementState::Run);
    _petUnit->OverrideCombatTarget(&target);
  }
}

void PetBehaviourController::AttackPlayerTarget(Node* target) {
  TryAttackTarget(target, _settings.RadiusFollowingPlayer, false);
}

void PetBehaviourController::DefendOwner(Node* attacker) {
  if (attacker && _petUnit && !_petUnit->CurrentTarget())
    TryAttackTarget(attacker, _settings.AttackerSpottingRadius, true);
}

void PetBehaviourController::TryAttackNearestTarget(Scope scope) {
  if (_petUnit->CurrentTarget()) return;
  Node* target = FindNearestTarget(scope);
  if (!target) return;
  _defendedTarget = scope == Scope::AttackersOfPlayer ? target : nullptr;
  Attack(*target);
}

Node* PetBehaviourController::FindNearestTarget(Scope scope) {
  const bool defends = scope == Scope::AttackersOfPlayer;
  const Vec3 pet = _petUnit->Position(), center = defends ? _playerHandler.GetPosition() : pet;
  const float radius = defends ? _settings.AttackerSpottingRadius : _settings.RadiusFollowingPlayer;
  const engine::LayerMask layers(_settings.LayersTarget.mask);
  int count = 0;
  while ((count = engine::ThePhysics().OverlapSphere(center, radius, layers, _targetColliders,
                                                     engine::Triggers::Include)) >=
         int(_targetColliders.size()))
    _targetColliders.resize(_targetColliders.size() * 2);
  Node* nearest = nullptr;
  float least = 1e30f;
  for (int i = 0; i < count; ++i) {
    Node* target = CombatTargetOf(_targetColliders[size_t(i)].node);
    if (!target || target == nearest || IsUnreachable(*target)) continue;
    const float distance = (target->Position() - pet).SqrLength();
    if (distance >= least || (defends && !IsAttackingPlayer(*target))) continue;
    least = distance, nearest = target;
  }
  return nearest;
}

void PetBehaviourController::StopAttack() {
  _chase = {};
  _petUnit->ClearState();
  SetTemper(false);
  _hasWeaponActive = false;
}

void PetBehaviourController::SuppressAggression() {
  if (!_petUnit || !_petUnit->Brain()) return;
  _petUnit->Brain()->ForgetLastAttacker();
  _petUnit->ClearTarget(false);
  _petUnit->DeactivateCombatState();
  SetTemper(false);
  _petUnit->StopMovement();
}

bool PetBehaviourController::IsChargeVictim(Node& enemy) const {
  return _mode == PetBehaviourMode::Aggressive || &enemy == _petUnit->CurrentTarget() ||
         IsAttackingPlayer(enemy);
}

// --- how it fights ---

void PetBehaviourController::RunWeapon() {
  if (!_isArmed || !_weaponFollower || !_weaponView) return;
  const Node* target = _petUnit->CurrentTarget();
  if (!_hasWeaponActive || !target) return _weaponFollower->FollowTarget({});
  _weaponFollower->FollowTarget(npc::Target(const_cast<Node*>(target)).AimPoint(_petUnit->Position()));
  if (_weaponFollower->HasWeaponAlignedWithTarget && _weaponView->IsReady()) _weaponView->Fire();
}

void PetBehaviourController::MoveInCombat() {
  NpcBrain& brain = *_petUnit->Brain();
  const bool isFighting = brain.GetCombatState() == npc::CombatState::Active;
  Node* target = _petUnit->CurrentTarget();
  if (PetChargeAttack* charge = _petUnit->View()->ChargeAttack.Get()) {
    charge->UpdateFrame(isFighting ? target : nullptr);
    if (charge->IsCharging()) return;
    if (charge->IsHolding()) return UpdateChaseProgress(nullptr);  // it is not stuck, it waits
  }
  if (!target || _isArmed || !_petUnit->IsAgentActive() || !isFighting) return UpdateChaseProgress(nullptr);
  TryAttackMovingTarget();
  const bool isTooFar =
      engine::FlatDistance(target->Position(), _petUnit->Position()) > brain.combat.attackDistance;
  UpdateChaseProgress(!brain.combat.IsAttacking() && isTooFar ? target : nullptr);
}

void PetBehaviourController::EndCombatMovement() {
  _chase = {};
  PetChargeAttack* charge = _petUnit && _petUnit->View() ? _petUnit->View()->ChargeAttack.Get() : nullptr;
  if (charge) charge->Cancel();
}

// Whoever runs away from it would never be bitten otherwise.
void PetBehaviourController::TryAttackMovingTarget() {
  NpcBrain& brain = *_petUnit->Brain();
  const Node& target = *_petUnit->CurrentTarget();
  if (Now() < _nextMovingAttackTime || brain.combat.meleeAttacks.empty() || brain.combat.IsAttacking() ||
      brain.show.IsBeingHit())
    return;
  const Vec3 way = (target.Position() - _petUnit->Position()).Flat();
  const float distance = way.Length(), reach = brain.combat.attackDistance;
  const bool stands = brain.Agent().Velocity().Length() < 0.1f;
  if ((stands && distance <= reach) || distance > reach + MovingAttackSlack) return;
  if (Vec3::Angle(_petUnit->Transform()->Forward(), way) > brain.combat.damageAngle / 2) return;
  if (brain.combat.StartMeleeAttack(true)) _nextMovingAttackTime = Now() + MovingAttackCooldown;
}

void PetBehaviourController::UpdateChaseProgress(Node* target) {
  const Vec3 position = _petUnit->Position();
  if (!target || _chase.Target.Get() != target ||
      Vec3::Distance(position, _chase.Position) >= StuckDistance) {
    _chase = {target, position, Now()};
    return;
  }
  if (Now() - _chase.Time < StuckTimeout) return;
  _unreachableUntil[target->ObjectId()] = Now() + UnreachableIgnoreTime;
  StopAttack();
}

bool PetBehaviourController::IsUnreachable(const Node& target) {
  const auto mark = _unreachableUntil.find(target.ObjectId());
  if (mark == _unreachableUntil.end()) return false;
  if (mark->second > Now()) return true;
  _unreachableUntil.erase(mark);
  return false;
}

// --- coins and droppings ---

bool PetBehaviourController::CanSeekCurrency() const {
  return CanRun() && !_isHolding && !_petUnit->View()->IsKnockedBack() && !_petUnit->CurrentTarget();
}

void PetBehaviourController::SetCurrencyDestination(std::optional<Vec3> position) {
  if (position) {
    if (!CanSeekCurrency() ||
        Vec3::Distance(_petUnit->Position(), _playerHandler.GetPosition()) > _settings.RadiusFollowingPlayer)
      return;
    _currencyDestination = position;
    _petUnit->ResumeMovement();
    _petUnit->ChangeDestination(*position);
  } else if (_currencyDestination) {
    _currencyDestination.reset();
    if (CanSeekCurrency()) RunAhead();
  }
}

bool PetBehaviourController::CanSpawnPoop() const {
  return _petUnit && _petUnit->View() && _petUnit->View()->PoopSpawnPoint && _poopSpawner.CanSpawn();
}

void PetBehaviourController::SpawnPoop() {
  if (!_canSpawnPoop || !CanSpawnPoop()) return;
  _canSpawnPoop = false;
  const Node& point = *_petUnit->View()->PoopSpawnPoint;
  _poopSpawner.Spawn(point.Position(), point.Rotation());
}

}  // namespace pets
