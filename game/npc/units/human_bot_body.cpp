// How features take a person's body from his brain for a while, and give it back.

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/puppet/puppet.h"
#include "game/npc/units/human_bot_unit.h"

namespace npc {

using engine::Quat;
using engine::Vec3;
using engine::Wait;

// --- locks ---

void HumanBotUnit::SetPuppetLock(bool& lock, bool locked) {
  lock = locked;
  // Locking undoes the work of the current level, so the remembered level no longer tells how he
  // is set up and is forgotten on unlocking.
  if (!locked) _optimization = NpcOptimizationState::Undefined;
  // Whoever takes the body needs it moving, and no level will see to that while he has it.
  if (locked) _animationOptimization.Restore();
}

void HumanBotUnit::LockPuppetToAnimation(bool locked) {
  SetPuppetEffectLock(locked);
  // He steps out of nobody's way: a car that drives up to him would push him along before its bonnet.
  if (_brain) Agent()->avoidance = locked ? engine::NavAvoidance::None : engine::NavAvoidance::High;
  // Without a puppet, locking too only ends the fall pose.
  locked&& _puppet ? ResetPuppet() : LeaveFallPose();
}

void HumanBotUnit::ResetPuppet() {
  // The order matters: LeaveFallPose does nothing as long as IsKnockedDown holds, so the behaviour
  // has to be Normal before it is called.
  _puppet->canGetUp = true;
  _puppet->SetState(PuppetState::Alive);
  _puppet->SetBehaviour(PuppetBehaviour::Normal);
  SwitchPuppetToDefaultMode();
  LeaveFallPose();
}

void HumanBotUnit::LeaveFallPose() {
  if (_brain && !IsDead() && !IsKnockedDown()) _brain->Animator().LeaveFall(PuppetFallExitTime);
}

// --- effects ---

bool HumanBotUnit::BeginEffectControl() {
  // Only one effect can hold him at a time. Whoever gets false must not call EndEffectControl, or
  // he would end the hold of another.
  if (_controlledByEffect || !_brain || _brain->IsDead()) return false;
  _brain->deferredBehaviour = _brain->behaviour;
  // Noted before the lines below overwrite the wander type and the combat state.
  _beforeEffect = {_brain->walk.wanderType, _brain->GetCombatState(), _brain->walk.wanderCenter};
  _brain->walk.ChangeWanderType(WanderType::Stationary);
  _brain->behaviour = Behaviour::ControlledByEffect;
  UpdateStartingPosition();
  _brain->DeactivateCombatState();
  SetIdleState();
  _brain->Animator().SetSpeed(0);
  if (IsAgentReady()) Agent()->SetVelocity({});
  // Set last, because from here on SetWanderType only writes into _beforeEffect and ResumeMovement
  // does nothing.
  _controlledByEffect = true;
  return true;
}

void HumanBotUnit::EndEffectControl() {
  // The flag is cleared first, so that SetWanderType and ResumeMovement below reach the brain
  // again. A call without a hold changes nothing.
  if (!std::exchange(_controlledByEffect, false) || !_brain) return;
  // A behaviour that somebody else has set in the meantime is kept.
  if (_brain->IsControlledByEffect()) _brain->behaviour = _brain->deferredBehaviour;
  // This may be a newer type than the one he had at the start, if SetWanderType was called during
  // the effect.
  SetWanderType(_beforeEffect.wanderType);
  if (_isSpawned && !IsDead() && _brain->currentHealth > 0) ResumeAfterEffect();
}

void HumanBotUnit::ResumeAfterEffect() {
  // He fights on if he was fighting before or has got into a fight since, but only while there is
  // a target left.
  if ((_brain->IsInCombat() || _beforeEffect.combatState == CombatState::Active) && CurrentTarget()) {
    _brain->ActivateCombatState();
    return ResumeMovement();
  }
  _brain->DeactivateCombatState();
  if (_beforeEffect.wanderType == WanderType::Stationary) return SetWanderStationary();
  if (_beforeEffect.wanderType != WanderType::Dynamic || !IsAgentReady()) return ResumeMovement();
  // With a wander radius of 20, an effect that carried him 15 m away leaves his old centre in
  // force, while after 30 m he wanders around the place where he now stands.
  bool isStillHome =
      Vec3::Distance(Position(), _beforeEffect.startingDestination) <= float(_brain->walk.wanderRadius);
  SetDynamicWanderPosition(isStillHome ? _beforeEffect.startingDestination : Position());
  SetWanderDynamic();
}

void HumanBotUnit::SetWanderAfterEffect(WanderType type) {
  // Dynamic wandering also needs movement resumed and a fresh point. During an effect the type is
  // only noted, and EndEffectControl does the rest.
  type == WanderType::Dynamic && !_controlledByEffect ? SetWanderDynamic() : SetWanderType(type);
}

// --- down and up ---

void HumanBotUnit::KnockDown() {
  if (!_puppet) return;
  SetPuppetEffectLock(true);
  SetActivePuppet();
  // Keeps him down until AllowGetUp, EndKnockDown or ResetPuppet sets it again.
  _puppet->canGetUp = false;
  // Has to be read before the behaviour changes. Somebody who already lies there, or is just
  // getting up, isn't toppled a second time.
  bool stood = !IsKnockedDown();
  _puppet->SetBehaviour(PuppetBehaviour::Fallen);
  constexpr float kTopple = 2.8f;  // m/s, or he would fold up on the spot
  if (stood) _puppet->GetRagdoll().Topple(Rotation().Forward() * -kTopple);
}

void HumanBotUnit::AllowGetUp() {
  if (_puppet) _puppet->canGetUp = true;
}

void HumanBotUnit::ForceGetUp() {
  // Only from Fallen, so that getting up isn't begun anew when it is already under way.
  if (_puppet && _puppet->GetBehaviour() == PuppetBehaviour::Fallen)
    _puppet->SetBehaviour(PuppetBehaviour::GetUp);
}

void HumanBotUnit::EndKnockDown() {
  AllowGetUp();
  SetPuppetEffectLock(false);
}

bool HumanBotUnit::IsKnockedDown() const {
  // Getting up still counts as knocked down, since only Normal means that he stands.
  return _puppet && _puppet->GetBehaviour() != PuppetBehaviour::Normal;
}
bool HumanBotUnit::IsGettingUp() const {
  return _puppet && _puppet->GetBehaviour() == PuppetBehaviour::GetUp;
}

void HumanBotUnit::MarkStunned() {
  // Counted before the event, so listeners see the new number.
  ++_stunCount;
  OnStunnedEvent(*this);
}

void HumanBotUnit::Launch(Vec3 velocity) {
  if (!_puppet || !_isSpawned || IsDead() || !_puppet->IsActive()) return;
  // The launch lock ends with the routine, while this time limit runs on its own from the moment
  // of the launch.
  _puppetOptimizationLockUntil = engine::TheClock().Time() + CollisionPuppetActiveTime;
  SetPuppetLock(_puppetLockedByLaunch, true);
  SetActivePuppet();
  _puppet->SetBehaviour(PuppetBehaviour::Fallen);
  _puppet->StartCoroutine(Fly(this, velocity));
}

engine::Routine HumanBotUnit::Fly(engine::Ref<HumanBotUnit> self, Vec3 velocity) {
  // A routine dies with its node, at any of its waits.
  struct Unlock {
    engine::Ref<HumanBotUnit> unit;
    // Runs at each co_return as well as when the routine is destroyed, so the launch lock can't
    // outlast the flight.
    ~Unlock() {
      if (unit) unit->SetPuppetLock(unit->_puppetLockedByLaunch, false);
    }
  } unlock{self};
  // The ragdoll isn't ready at once. Each physics step asks whether it is active, limp and with
  // its pelvis close to the unit, and the first step that fits gives it the velocity, once. If
  // none does within LaunchWaitSteps, he is only unlocked.
  for (int step = 0; step < LaunchWaitSteps; ++step) {
    co_yield Wait::Step();
    if (!self || !self->_isSpawned || self->IsDead()) co_return;
    Ragdoll& ragdoll = self->_puppet->GetRagdoll();
    if (self->_puppet->Mode() != PuppetMode::Active || !ragdoll.IsLimp()) continue;
    if (Vec3::Distance(ragdoll.Pelvis().Position(), self->Position()) > LaunchCatchUpDistance) continue;
    ragdoll.SetVelocity(velocity);
    // Holds the lock during the flight, so that no level turns the puppet down in mid-air.
    co_yield Wait::Seconds(LaunchFlightTime);
    co_return;
  }
}

void HumanBotUnit::Teleport(Vec3 position, const Quat& rotation) {
  if (!_model) return;
  // Agent, model, remembered position and puppet each hold a place of their own, so all of them
  // have to move together.
  if (_brain) Agent()->Warp(position);
  _model->SetPose(position, rotation);
  _lastKnownPosition = position;
  if (_puppet) _puppet->Teleport(position, rotation);
}

// --- posts ---

void HumanBotUnit::SetAgentDrives(bool drives) {
  Agent()->updatesPosition = Agent()->updatesRotation = drives;
}

void HumanBotUnit::HoldPost(Vec3 position, const Quat& rotation) {
  constexpr float kNeverWalks = 100000;  // m
  BrainWalk& walk = _brain->walk;
  // Saved only when no post is held yet. Calling HoldPost again moves him, but saving again would
  // record the zero speeds and the huge stopping distance set below as his own.
  if (!_post) _post = Post{walk.runSpeed, walk.walkSpeed, walk.stoppingDistance};
  // Otherwise the agent would pull the model back from the post to its own place on the ground.
  SetAgentDrives(false);
  walk.runSpeed = walk.walkSpeed = 0;
  SetStoppingDistance(kNeverWalks);
  SetPuppetEffectLock(true);
  walk.isMoving = false;
  _model->SetPose(position, rotation);
  _lastKnownPosition = position;
  if (!_puppet) return;
  _puppet->Teleport(position, rotation);
  SetKinematicPuppet();
}

bool HumanBotUnit::IsKnockedOffPost() const {
  // HoldPost leaves the puppet kinematic, so an active one means that something has struck him
  // since.
  return _post && _puppet && _puppet->Mode() == PuppetMode::Active;
}

void HumanBotUnit::EndPost() {
  if (!_post) return;
  // A run speed of 5 that HoldPost turned into 0 comes back as 5 here, and with _post emptied a
  // second call does nothing.
  Post post = *std::exchange(_post, std::nullopt);
  SetRunSpeed(post.runSpeed);
  SetWalkSpeed(post.walkSpeed);
  SetStoppingDistance(post.stoppingDistance);
  SetPuppetEffectLock(false);
}

void HumanBotUnit::ReturnFromPost(Vec3 groundPosition) {
  EndPost();
  SetAgentDrives(true);
  // Brings the agent, which stayed behind while he held the post, to the same spot as the model.
  Teleport(groundPosition, Rotation());
  SwitchPuppetToDefaultMode();
}

void HumanBotUnit::DropPost() {
  EndPost();
  SetAgentDrives(true);
  // Somebody who lies there is left to his ragdoll, as a teleport would interrupt the fall.
  if (!IsKnockedDown()) Teleport(Position(), Rotation());
}

void HumanBotUnit::LeavePost() {
  EndPost();
  // Repeated because EndPost returns early, with the lock untouched, when no post was held.
  SetPuppetEffectLock(false);
  SetActivePuppet();
}

}  // namespace npc
