// What roles and features tell a person's brain.

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/scene/node.h"
#include "game/map/targets/map_entity.h"
#include "game/npc/ai/npc_ai_reaction_extension.h"
#include "game/npc/ai/npc_ai_show_extensions.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/puppet/npc_ai_puppet_extension.h"
#include "game/npc/swim/npc_ai_swim_extension.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/damage/i_damage.h"

namespace npc {

using engine::Node;
using engine::Vec3;

namespace {

// The list must not be empty, which the callers check. Three ids give an index of 0, 1 or 2.
int OneOf(std::span<const int> ids) { return ids[size_t(engine::TheRandom().Range(0, int(ids.size())))]; }

}  // namespace

// --- health ---

void HumanBotUnit::SetHealth(int maximum, int current) {
  // The brain gets its numbers before the damage component is reset. It has to be there, while the
  // damage component may be missing.
  _brain->UpdateHealth(maximum, current);
  if (_damage) _damage->ResetHealth();
}

void HumanBotUnit::RestoreHealth() { SetStartingHealth(_brain->startingHealth); }
void HumanBotUnit::Kill() { _brain->Kill(); }

void HumanBotUnit::Kill(Node* attacker) {
  constexpr int kRagdollForce = 100;
  // Deals exactly the health he has left, so 35 points left means 35 damage. Unlike the plain
  // Kill, it goes through Damage and so passes on an attacker and a force for the ragdoll.
  _brain->Damage(_brain->currentHealth, TargetType::Player, attacker, kRagdollForce);
}

void HumanBotUnit::SetInvulnerable(bool on) {
  // Both places are told, because damage can arrive through the component or directly at the
  // brain.
  if (_damage) _damage->SetImmortal(on);
  _brain->isInvulnerable = on;
}

void HumanBotUnit::SetDamageMultiplier(float multiplier) {
  // A negative multiplier such as -0.5 becomes 0, so a hit can't turn into its opposite.
  if (_brain) _brain->combat.damageMultiplier = std::max(multiplier, 0.0f);
}

// --- walking ---

void HumanBotUnit::ResetBrainTimers() {
  BrainWalk& walk = _brain->walk;
  // Both timers jump to TimeoutTime while the waits drop to zero, so nothing of an earlier pause
  // is carried into the next movement.
  walk.waypointTimer = walk.stationaryIdleTimer = TimeoutTime;
  walk.stationaryIdleSeconds = walk.waitTime = 0;
}

void HumanBotUnit::ResumeMovement() {
  // An effect holds him still, and EndEffectControl resumes him. Callers such as Follow still go
  // on to their other settings.
  if (_controlledByEffect) return;
  ResetBrainTimers();
  // Closes the previous walk, which is why a new destination has to be set after this call and not
  // before it.
  _brain->walk.reachedDestination = true;
  _brain->Animator().parameters.IdleActive = false;
  _brain->walk.ResumeMovement();
}

void HumanBotUnit::StopMovement() { _brain->walk.StopMovement(); }

void HumanBotUnit::SetIdleState() {
  // The place where he comes to rest becomes his starting position.
  UpdateStartingPosition();
  StopMovement();
  _brain->walk.reachedDestination = true;
  _brain->Animator().parameters.IdleActive = true;
}

void HumanBotUnit::SetIdleStateWithOverride(int id) {
  // The chosen idle has to be in place before SetIdleState switches idling on.
  OverrideIdleAnimation(id);
  SetIdleState();
}

void HumanBotUnit::SetIdleStateWithOverride(std::span<const int> ids) {
  OverrideIdleAnimation(ids);
  SetIdleState();
}

void HumanBotUnit::OverrideIdleAnimation(int id) { _brain->show.OverrideIdleAnimation(id); }

void HumanBotUnit::OverrideIdleAnimation(std::span<const int> ids) {
  // An empty list leaves the present idle as it is.
  if (!ids.empty()) OverrideIdleAnimation(OneOf(ids));
}

int HumanBotUnit::GetRandomIdleAnimationId() const {
  // Ids count from 1, so with 4 animations the result is 1 to 4.
  return engine::TheRandom().Range(1, _brain->show.IdleAnimationCount() + 1);
}

WanderType HumanBotUnit::GetWanderType() const { return _brain->walk.wanderType; }

void HumanBotUnit::SetWanderType(WanderType type) {
  if (_controlledByEffect) {
    // During an effect the wish is only noted and EndEffectControl applies it. Writing it to the
    // brain now would set him walking in the middle of the effect.
    _beforeEffect.wanderType = type;
  } else {
    _brain->walk.ChangeWanderType(type);
  }
}

void HumanBotUnit::SetWanderDynamic() {
  // The point is generated last, once the type is Dynamic and the previous walk is closed.
  ResumeMovement();
  SetWanderType(WanderType::Dynamic);
  UpdateDynamicWaypoint();
}

void HumanBotUnit::SetWanderStationary() {
  SetIdleState();
  SetWanderType(WanderType::Stationary);
}

void HumanBotUnit::SetWanderWaypoints() {
  ResumeMovement();
  SetWanderType(WanderType::Waypoints);
}

// Fractions are cut off, so 7.9 becomes 7.
void HumanBotUnit::SetWanderRadius(float radius) { _brain->walk.wanderRadius = int(radius); }
void HumanBotUnit::UpdateStartingPosition() { _brain->walk.startingPosition = Position(); }
// This centre is separate from the starting position set above: changing one leaves the other
// alone.
void HumanBotUnit::SetDynamicWanderPosition(Vec3 position) { _brain->walk.wanderCenter = position; }
void HumanBotUnit::UpdateDynamicWaypoint() { _brain->walk.GenerateWanderPoint(); }

HumanBotUnit::WaypointList& HumanBotUnit::GetWaypoints() const { return _brain->walk.Waypoints(); }
void HumanBotUnit::SetWaypointsType(WaypointType type) { _brain->walk.waypointType = type; }

void HumanBotUnit::SetWaypoints(std::shared_ptr<WaypointList> list) {
  // An index of 5 from the old list would lie outside a new one with three points.
  _brain->walk.waypointIndex = 0;
  _brain->walk.ShareWaypoints(std::move(list));
}

void HumanBotUnit::SetDestinationPosition(Vec3 position) { _brain->walk.SetDestination(position); }

void HumanBotUnit::Follow(Vec3 position) {
  // Comes first because it marks the destination as reached, which would spoil the one set below.
  // The wander type stays as it was, unlike in WalkTo.
  ResumeMovement();
  SetDestinationPosition(position);
}

bool HumanBotUnit::WalkTo(Vec3 position, float stoppingDistance) {
  // On false nothing has been changed, so the caller can simply try again later.
  if (!IsAgentReady()) return false;
  ResumeMovement();
  SetWanderType(WanderType::Destination);
  // Only the agent gets this distance. The brain keeps its own, and ResetStoppingDistance brings
  // that back after the walk.
  Agent()->stoppingDistance = stoppingDistance;
  SetDestinationPosition(position);
  return true;
}

bool HumanBotUnit::IsWalkingTo(Vec3 position, float tolerance) const {
  // A path still being worked out counts as yes, whatever its goal. After that the agent's
  // destination decides: with a tolerance of 0.5, one that is 0.3 away fits and one that is 0.8
  // away doesn't.
  return IsAgentReady() &&
         (Agent()->IsPathPending() || Vec3::Distance(Agent()->Destination(), position) <= tolerance);
}

Vec3 HumanBotUnit::SingleDestination() const { return _brain->walk.SingleDestination(); }
bool HumanBotUnit::HasReachedDestination() const { return _brain->walk.reachedDestination; }
float HumanBotUnit::StoppingDistance() const { return _brain->walk.stoppingDistance; }
void HumanBotUnit::ResetStoppingDistance() { _brain->Agent().stoppingDistance = StoppingDistance(); }

void HumanBotUnit::SetStoppingDistance(float distance) {
  // The brain's value is the lasting one and the agent's a copy of it, so both are written here.
  _brain->walk.stoppingDistance = distance;
  ResetStoppingDistance();
}

MovementState HumanBotUnit::CurrentMovementState() const { return _brain->walk.movementState; }
// Changes only the starting state. The one he moves in now is set by SetMovementType.
void HumanBotUnit::SetDefaultMovementType(MovementState state) { _brain->walk.startingMovementState = state; }
void HumanBotUnit::SetMovementType(MovementState state) { _brain->walk.movementState = state; }
void HumanBotUnit::SetRunSpeed(float speed) { _brain->walk.runSpeed = speed; }
void HumanBotUnit::SetWalkSpeed(float speed) { _brain->walk.walkSpeed = speed; }

void HumanBotUnit::RotateTowards(Node* target, int duration) { _brain->walk.RotateTowards(target, duration); }
void HumanBotUnit::RotateTowards(Vec3 position, int duration) {
  _brain->walk.RotateTowards(position, duration);
}
void HumanBotUnit::StopRotateTowards() { _brain->walk.StopRotateTowards(); }
bool HumanBotUnit::IsRotatingTowards() const { return _brain->walk.IsRotatingTowards(); }

void HumanBotUnit::Jump() {
  if (_puppetExtension) _puppetExtension->Jump();
}

// --- temper and targets ---

void HumanBotUnit::SetBehaviour(Behaviour behaviour) { _brain->ChangeBehaviour(behaviour); }
void HumanBotUnit::SetConfidence(Confidence confidence) { _brain->ChangeConfidence(confidence); }
void HumanBotUnit::SetPlayerRelation(Relation relation) { _brain->playerRelation = relation; }

void HumanBotUnit::StartFollowCompanion(Node* target) {
  // Movement is resumed before the target is given, so that resuming can't disturb the new walk.
  ResumeMovement();
  SetBehaviour(Behaviour::Companion);
  _brain->walk.SetFollowTarget(target);
}

void HumanBotUnit::StopFollowCompanion(Behaviour behaviour) {
  SetBehaviour(behaviour);
  // Passing true drops the followed target as well, or he would still have somebody to go after.
  ClearTarget(true);
}

Node* HumanBotUnit::CurrentFollowTarget() const { return _brain->walk.FollowTarget(); }
bool HumanBotUnit::IsReachedFollower() const { return _brain->walk.IsReachedFollower(); }
void HumanBotUnit::RefreshFollowingStoppingDistance() { _brain->walk.RefreshFollowingStoppingDistance(); }
Node* HumanBotUnit::CurrentTarget() const { return _brain->CurrentTarget(); }
float HumanBotUnit::DistanceFromTarget() const { return _brain->senses.DistanceFromTarget(); }
void HumanBotUnit::ClearTarget(bool withFollower) { _brain->ClearTarget(withFollower); }
void HumanBotUnit::OverrideCombatTarget(Node* target) { _brain->OverrideCombatTarget(target); }
void HumanBotUnit::DeactivateCombatState() { _brain->DeactivateCombatState(); }
void HumanBotUnit::FleeFromTarget(Node* target) { _brain->FleeFromTarget(target); }
void HumanBotUnit::ResetBrainState() { _brain->ReturnToDefaultState(); }
int HumanBotUnit::GetStartingChaseDistance() const { return _brain->senses.StartingChaseDistance(); }
// Kept in whole units, so 25.8 becomes 25.
void HumanBotUnit::SetChaseDistance(float distance) { _brain->senses.maxChaseDistance = int(distance); }
void HumanBotUnit::ResetChaseDistance() { _brain->senses.maxChaseDistance = GetStartingChaseDistance(); }
void HumanBotUnit::SetWeaponTypeSwitcher(WeaponType type) { _brain->combat.weaponTypeSwitcher = type; }
// The ranged and melee modes are two values of the same threshold, so the later call wins.
void HumanBotUnit::SetWeaponRangedMode() { _brain->combat.switchWeaponDistance = 0; }
void HumanBotUnit::SetWeaponMeleeMode() {
  _brain->combat.switchWeaponDistance = WeaponTypeDistanceUnreachable;
}
void HumanBotUnit::SetDontAttackBehind(bool on) { _brain->dontAttackBehind = on; }

void HumanBotUnit::SetWaterChase(bool allowed, bool always) {
  if (_swimExtension) _swimExtension->SetWaterChase(allowed, always);
}

// --- what is seen and heard of him ---

void HumanBotUnit::SetLookAtState(bool on) {
  _brain->show.useHeadLook = _lookAtTarget = on;  // or the next change of his level would undo it
  // The look component is optional, while the two flags above are set in any case.
  if (auto* lookAt = _brain->GetNode().GetComponent<NpcLookAt>()) lookAt->SetEnabled(on);
}

void HumanBotUnit::PlayEmoteAnimation(std::span<const int> ids) {
  // An empty list plays nothing, as OneOf needs at least one id.
  if (!ids.empty()) PlayEmoteAnimation(OneOf(ids));
}

void HumanBotUnit::ClearLookAt() { _brain->show.lookAtTarget.Clear(); }
void HumanBotUnit::PlayEmoteAnimation(int id) { _brain->show.PlayEmoteAnimation(id); }
void HumanBotUnit::PlayEmoteLoopAnimation(int id, bool forced) {
  _brain->show.LoopEmoteAnimation(id, forced);
}
void HumanBotUnit::StopEmoteLoopAnimation(bool forced) { _brain->show.StopLoopEmoteAnimation(forced); }
void HumanBotUnit::DisableAllItems() { _brain->show.DisableAllItems(); }
bool HumanBotUnit::TryActivateItem(int id) { return _brain->show.EnableItem(id); }

void HumanBotUnit::PlayPositiveReactionSound() {
  // Reactions, swimming and fun effects are extensions that a person may lack, and then their
  // commands silently do nothing.
  if (_reactions) _reactions->PlayPositiveReaction();
}

void HumanBotUnit::PlayNegativeReactionSound() {
  if (_reactions) _reactions->PlayNegativeReaction();
}

void HumanBotUnit::StartReactionsOnPlayer() {
  if (_reactions) _reactions->PlayerDetectionStart();
}

void HumanBotUnit::StopReactionsOnPlayer() {
  if (_reactions) _reactions->PlayerDetectionStop();
}

void HumanBotUnit::SetSwimEffects(const scene::WaterEffectsConfig* config) {
  if (_swimExtension) _swimExtension->SetEffects(config);
}

void HumanBotUnit::StartFart() {
  if (_funEffectsExtension) _funEffectsExtension->StartFart();
}

void HumanBotUnit::StopFart() {
  if (_funEffectsExtension) _funEffectsExtension->StopFart();
}

void HumanBotUnit::StartVomiting() {
  if (_funEffectsExtension) _funEffectsExtension->StartVomiting();
}

void HumanBotUnit::StopVomiting() {
  if (_funEffectsExtension) _funEffectsExtension->StopVomiting();
}

void HumanBotUnit::ShowOnMap() {
  // Needs only the model and not the brain, so it also works for somebody without one.
  if (_model) map::ShowOnMap(*_model, true);
}

void HumanBotUnit::HideOnMap() {
  if (_model) map::ShowOnMap(*_model, false);
}

}  // namespace npc
