#include "game/npc/proactive/proactive.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/base/any_of.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/proactive/behavior/blackboard.h"
#include "game/npc/proactive/npc_service_data.h"
#include "game/player/player_handler.h"

namespace npc {

using engine::TheRandom;

namespace {

constexpr float kJumpWindow = 60;  // s

template <class Items>
void GiveBack(Items& items) {
  for (auto& item : std::exchange(items, {})) {
    if (!item || !item->IsAlive()) continue;
    item->Release();
    item->GetTransform().SetParent(nullptr);  // or it would be destroyed with him
  }
}

bool IsExpired(float time, float timeout) { return time <= 0 || Blackboard::Time - time > timeout; }

float NextJumpTime() {
  return Blackboard::Time + TheRandom().Range(Blackboard::MinNpcJumpCooldown, Blackboard::MaxNpcJumpCooldown);
}

}  // namespace

Proactive::Proactive(HumanBotUnit& npc, player::PlayerHandler& playerHandler, MeleeWeapons meleeWeapons,
                     RangedWeapons rangedWeapons)
    : _npc(npc),
      _rig(npc.Brain()->GetNode().Require<NpcRig>()),
      _playerHandler(playerHandler),
      _defaultStoppingDistance(npc.StoppingDistance()),
      _rangedWeapons(std::move(rangedWeapons)),
      _meleeWeapons(std::move(meleeWeapons)) {
  NpcBrain& brain = *npc.Brain();
  brain.allowFollowerDamage = true;
  brain.OnDamage.Add(this, &Proactive::OnDamaged);
  brain.OnDeath.Add(this, &Proactive::OnDead);
  brain.combat.OnWeaponTypeSwitched.Add(this, &Proactive::OnWeaponTypeSwitched);
  npc.OnStunnedEvent.Add(this, &Proactive::OnStunned);
  Reset();
  Wander();
}

void Proactive::Reset() {
  _npc->SetLookAtState(false);
  _npc->StopReactionsOnPlayer();
  _npc->SetDefaultMovementType(MovementState::Run);
  _npc->SetMovementType(MovementState::Run);
  _npc->SetWeaponTypeSwitcher(WeaponType::Both);
  _npc->SetStoppingDistance(_defaultStoppingDistance);
  SetMeleeWeapon();
  _npc->SetWeaponMeleeMode();
  _nextJumpTime = NextJumpTime();
}

void Proactive::Dispose() {
  if (_npc) _npc->OnStunnedEvent.Remove(this, &Proactive::OnStunned);
  if (NpcBrain* brain = _npc ? _npc->Brain() : nullptr) {
    brain->OnDamage.Remove(this, &Proactive::OnDamaged);
    brain->OnDeath.Remove(this, &Proactive::OnDead);
    brain->combat.OnWeaponTypeSwitched.Remove(this, &Proactive::OnWeaponTypeSwitched);
  }
  GiveBack(_rangedWeapons);
  GiveBack(_meleeWeapons);
}

// --- weapons ---

void Proactive::OnWeaponTypeSwitched(WeaponType type) {
  type == WeaponType::Ranged ? SetRangedWeapon() : SetMeleeWeapon();
}

void Proactive::SetMeleeWeapon() {
  if (std::exchange(_weaponState, WeaponType::Melee) == WeaponType::Melee) return;
  HideWeapons();
  auto& item = *core::AnyOf(_meleeWeapons);
  const NpcMeleeWeapon& weapon = item.GetItem();
  BrainCombat& combat = _npc->Brain()->combat;
  for (auto* attacks : {&combat.meleeAttacks, &combat.runningAttacks}) {
    for (size_t i = 0; i < attacks->size(); ++i) {
      (*attacks)[i] = {.animation = weapon.animations[i % weapon.animations.size()],
                       .minDamage = weapon.damage,
                       .maxDamage = weapon.damage,
                       .impactEffect = weapon.impactFx};
    }
  }
  combat.meleeStance = weapon.stance;
  Hold(item, nullptr);
}

void Proactive::SetRangedWeapon() {
  if (!HasRangedWeapon()) return _npc->SetWeaponMeleeMode();  // he keeps what he holds
  if (std::exchange(_weaponState, WeaponType::Ranged) == WeaponType::Ranged) return;
  HideWeapons();
  auto& item = *core::AnyOf(_rangedWeapons);
  const NpcRangedWeapon& weapon = item.GetItem();
  BrainCombat& combat = _npc->Brain()->combat;
  std::ranges::fill(combat.offensiveAbilities, weapon.ability);
  combat.rangedStance = weapon.stance;
  Hold(item, weapon.grip.Get());
  combat.rangedAttackPoint->SetPose(weapon.fireSource->Position(), weapon.fireSource->Rotation());
}

void Proactive::HideWeapons() {
  for (auto& item : _meleeWeapons) item->Hide();
  for (auto& item : _rangedWeapons) item->Hide();
}

void Proactive::Hold(scene::PooledObject& weapon, Node* leftGrip) {
  weapon.GetTransform().SetParent(_rig->weaponHolderRig.Get(), false);
  weapon.GetTransform().SetLocalPose({}, {});
  weapon.Show();
  if (auto* leftHand = _rig->GetNode().GetComponent<NpcLeftHandIk>()) leftHand->grip = leftGrip;
}

// --- commands ---

void Proactive::ClearState() {
  _npc->Brain()->heedsTraffic = _state != ProactiveState::Fleeing;
  _npc->ClearTarget(true);
  _npc->ClearLookAt();
  _npc->ResetChaseDistance();
  _npc->DeactivateCombatState();
  _npc->SetMovementType(MovementState::Run);
  _npc->SetStoppingDistance(_defaultStoppingDistance);
  _npc->SetWanderRadius(Blackboard::Config().wanderRadius);
  _npc->SetWanderDynamic();
}

void Proactive::SetTemper(Behaviour behaviour) {
  _npc->SetConfidence(Confidence::Foolhardy);  // it is his tree that decides to flee
  _npc->SetBehaviour(behaviour);
}

void Proactive::AttackMelee(Node& target) {
  ClearState();
  _state = ProactiveState::AttackingMelee;
  SetMeleeWeapon();
  _npc->SetWeaponMeleeMode();
  SetTemper(Behaviour::Aggressive);
  _npc->OverrideCombatTarget(&target);
}

void Proactive::AttackRanged(Node& target) {
  ClearState();
  _state = ProactiveState::AttackingRanged;
  SetRangedWeapon();
  _npc->SetWeaponRangedMode();
  SetTemper(Behaviour::Aggressive);
  _npc->OverrideCombatTarget(&target);
}

void Proactive::Follow(Node& target) {
  ClearState();
  _state = ProactiveState::Following;
  SetTemper(Behaviour::Companion);
  _npc->StartFollowCompanion(&target);
}

void Proactive::Move(Vec3 position) {
  ClearState();
  _npc->SetStoppingDistance(Blackboard::MoveStoppingDistance);
  SetTemper(Behaviour::Passive);
  _npc->SetWanderStationary();
  _npc->Follow(position);
}

void Proactive::Flee(Vec3 position) {
  _state = ProactiveState::Fleeing;
  Move(position);
}

void Proactive::Curious(Vec3 position) {
  _state = ProactiveState::Curious;
  Move(position);
}

void Proactive::TreasureHunt(Vec3 position) {
  _state = ProactiveState::TreasureHunt;
  Move(position);
}

void Proactive::Wander() { WanderAround(_playerHandler.GetPosition()); }

void Proactive::WanderAround(Vec3 position) {
  ClearState();
  _state = ProactiveState::Wandering;
  _npc->SetDynamicWanderPosition(position);
  SetTemper(Behaviour::Passive);
  _npc->SetWanderDynamic();
}

void Proactive::WanderWaypoints(std::vector<Vec3> positions, WaypointType type) {
  ClearState();
  _state = ProactiveState::WanderingWaypoints;
  _npc->SetWaypoints(std::move(positions));
  _npc->SetWaypointsType(type);
  SetTemper(Behaviour::Passive);
  _npc->SetWanderWaypoints();
}

void Proactive::Idle() {
  _state = ProactiveState::Idling;
  _npc->ClearTarget();  // a passive brain starts no fight, but would finish the one it is in
  SetTemper(Behaviour::Passive);
  _npc->SetWanderStationary();
}

void Proactive::Jump() {
  const float now = Blackboard::Time;
  if (!TheRandom().Chance(Blackboard::NpcJumpChance) || now < _nextJumpTime) return;
  if (_jumpCount < 1 || now - _firstJumpTime > kJumpWindow) {
    _jumpCount = 0;
    _firstJumpTime = now;
    _jumpMaxCount =
        TheRandom().Range(Blackboard::MinNpcJumpCountPerMinute, Blackboard::MaxNpcJumpCountPerMinute + 1);
  }
  if (_jumpCount >= _jumpMaxCount) return;
  ++_jumpCount;
  _npc->Jump();
  _nextJumpTime = NextJumpTime();
}

// --- damage ---

void Proactive::OnDamaged(int amount) {
  Node* attacker = _npc->Brain()->LastAttacker();
  if (_playerHandler.IsRelatesToPlayer(attacker)) {
    UpdatePlayerDamage(float(amount));
  } else {
    UpdateNpcDamage(attacker, float(amount));
  }
}

void Proactive::UpdatePlayerDamage(float amount) {
  _lastPlayerDamageAmount = GetPlayerLastDamageAmount() + amount;
  _lastPlayerDamageTime = Blackboard::Time;
}

void Proactive::UpdateNpcDamage(Node* attacker, float amount) {
  if (attacker == GetTransform()) return;
  _lastNpcDamageAmount = (attacker == GetLastNpcAttacker() ? GetNpcLastDamageAmount() : 0) + amount;
  _lastNpcDamageTime = Blackboard::Time;
  _lastNpcAttacker = attacker;
}

bool Proactive::IsPlayerDamageExpired() const {
  return IsExpired(_lastPlayerDamageTime, Blackboard::PlayerAttackTimeout);
}

bool Proactive::IsNpcDamageExpired() const {
  return IsExpired(_lastNpcDamageTime, Blackboard::NpcAttackTimeout);
}

bool Proactive::HasDamageFromPlayer() const {
  return GetPlayerLastDamageAmount() >= Blackboard::MinNpcDamageFromPlayer;
}

bool Proactive::HasDamageFromNpc() const {
  return GetNpcLastDamageAmount() >= Blackboard::MinNpcDamageFromNpc;
}

// He gets up without a grudge.
void Proactive::OnStunned(HumanBotUnit&) {
  _lastNpcAttacker.Clear();
  _lastPlayerDamageTime = _lastPlayerDamageAmount = _lastNpcDamageTime = _lastNpcDamageAmount = 0;
  _state = ProactiveState::None;
  _npc->ClearTarget(true);
  _npc->Brain()->deferredBehaviour = Behaviour::Passive;
  _npc->SetWanderAfterEffect(WanderType::Dynamic);
}

void Proactive::OnDead() { _deadTime = Blackboard::Time; }

}  // namespace npc
