#include "game/npc/brain/npc_brain.h"

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/scene/node.h"
#include "game/npc/model/npc_animator.h"

namespace npc {

using engine::Node;
using engine::Vec3;

NpcBrain::NpcBrain(const BrainSettings& settings, engine::NavAgent& agent, NpcAnimator& animator)
    : TemperSettings(settings.temper),
      walk(*this),
      senses(*this),
      combat(*this),
      show(*this),
      _settings(settings),
      _agent(agent),
      _animator(animator) {
  walk.startingMovementState = settings.walk.startingMovementState;
  TakeSettings();
}

NpcBrain::~NpcBrain() { std::erase(NpcTargets::_brains, this); }

// --- life ---

void NpcBrain::TakeSettings() {
  TemperSettings fresh = _settings.temper;
  fresh.startingHealth = startingHealth;
  fresh.startingBehaviour = startingBehaviour;
  fresh.startingConfidence = startingConfidence;
  static_cast<TemperSettings&>(*this) = fresh;
  currentHealth = startingHealth;
  behaviour = deferredBehaviour = startingBehaviour;
  confidence = startingConfidence;
  walk.Reset(_settings.walk);
  senses.Reset(_settings.senses);
  combat.Reset(_settings.combat);
  show.Reset(_settings.show);
}

void NpcBrain::Reset() {
  _mood = Mood::Calm;
  _lastBlow = {};
  _isDead = _isHelpless = ignoresDamage = isAtLiberty = heedsTraffic = false;
  _untilFlight.reset();
  _isActivated = true;
  damageFilter = nullptr;  // of whoever had him before
  _animator.Reset();
  _agent.SetEnabled(true);
  TakeSettings();
  walk.StartHere();
  SetEnabled(true);
}

void NpcBrain::ReturnToDefaultState() {
  ClearTarget();
  walk.StopRotateTowards();
  show.StopEmotes();
}

void NpcBrain::Activate() {
  if (_isActivated) return;
  _isActivated = true;
  _agent.SetStopped(walk.IsStopped());
}

void NpcBrain::Deactivate() {
  _isActivated = false;
  _agent.SetStopped(true);
}

void NpcBrain::SetHelpless(bool helpless) {
  _isHelpless = helpless;
  if (helpless) combat.CancelAttack();
}

void NpcBrain::OnEnabled() {
  NpcTargets::_brains.push_back(this);
  OnEnabledEvent();
}

void NpcBrain::OnDisabled() {
  std::erase(NpcTargets::_brains, this);
  combat.CancelAttack();
}

void NpcBrain::OnStarted() {
  _startFrame = engine::TheClock().FrameCount();
  if (!walk.HasStarted()) walk.StartHere();
  OnStart();
}

void NpcBrain::OnUpdate() {
  if (!_isInitialized) {
    _isInitialized = engine::TheClock().FrameCount() > _startFrame;
    return;
  }
  float delta = engine::TheClock().DeltaTime();
  if (delta <= 0) return;
  if (_isDead) {
    _moodTime += delta;
    if (_moodTime >= float(shutDownDelay)) SetEnabled(false);
    return;
  }
  walk.Measure(delta);
  if (!_isActivated) return;
  combat.Tick(delta);
  if (!IsControlledByEffect() && !_isHelpless) Think(delta);
  show.Update(delta);
}

// --- temper ---

void NpcBrain::ChangeBehaviour(Behaviour value) {
  (IsControlledByEffect() ? deferredBehaviour : behaviour) = value;
  startingBehaviour = value;
}

bool NpcBrain::IsAfraid() const {
  if (confidence != Confidence::Brave) return confidence == Confidence::Coward;
  return float(currentHealth) * 100 <= fleeHealthPercent * float(startingHealth);
}

void NpcBrain::SetMood(Mood mood) {
  _moodTime = 0;
  if (mood == _mood) return;
  bool wasCalm = _mood == Mood::Calm;
  _mood = mood;
  combat.CancelAttack();
  show.StopEmote();
  if (mood == Mood::Calm) return walk.LeaveCombat();
  walk.EnterCombat(wasCalm);
  if (mood == Mood::Warning) show.PlayEmoteAnimation(warningEmote), OnWarn();
  if (mood == Mood::Fighting) combat.Begin();
  if (mood == Mood::Fleeing) OnFlee();
}

void NpcBrain::OverrideCombatTarget(Node* target) {
  if (!target || _isDead) return;
  senses.SetTarget(target);
  ActivateCombatState();
}

void NpcBrain::FleeFromTarget(Node* target) {
  if (!target || _isDead) return;
  senses.SetTarget(target);
  if (!IsControlledByEffect()) SetMood(Mood::Fleeing);
}

void NpcBrain::ActivateCombatState() {
  if (CurrentTarget() && !_isDead && !IsControlledByEffect())
    SetMood(IsAfraid() ? Mood::Fleeing : Mood::Fighting);
}

void NpcBrain::DeactivateCombatState() {
  if (_mood != Mood::Calm) SetMood(Mood::Calm);
}

void NpcBrain::ClearTarget(bool withFollower) {
  DeactivateCombatState();
  senses.SetTarget(nullptr);
  if (withFollower) walk.SetFollowTarget(nullptr);
}

void NpcBrain::Think(float delta) {
  _moodTime += delta;
  TakeFright(delta);
  if (senses.Look(delta) && _mood == Mood::Calm) Consider();
  // It goes on running from where something was.
  if (_mood != Mood::Calm && !senses.TrackTarget() && !IsFleeing()) ClearTarget();
  switch (_mood) {
    case Mood::Calm:
      walk.Wander(delta);
      break;
    case Mood::Warning:
      Warn();
      break;
    case Mood::Fighting:
      combat.Fight();
      break;
    case Mood::Fleeing:
      Flee();
      break;
  }
  walk.Steer(delta);
}

// After each look round, while it is calm.
void NpcBrain::Consider() {
  Node* enemy = nullptr;
  if (behaviour == Behaviour::Tutorial_Active_01) {
    enemy = senses.PlayerToChase();
  } else if (behaviour == Behaviour::Cautious || behaviour == Behaviour::Aggressive ||
             behaviour == Behaviour::Companion) {
    enemy = senses.FindEnemy();
  }
  senses.SetTarget(enemy);
  if (!enemy) return;
  if (behaviour == Behaviour::Cautious && !IsAfraid()) return SetMood(Mood::Warning);
  ActivateCombatState();
}

void NpcBrain::Warn() {
  constexpr float kLeeway = 1.5f;  // m: who stands right at the edge is not warned over and over
  if (senses.DistanceFromTarget() > senses.detectionRadius + kLeeway) return ClearTarget();
  walk.Stand();
  walk.Face(senses.TargetPoint());
  if (_moodTime >= warningTime) ActivateCombatState();
}

void NpcBrain::Flee() {
  if (const Node* target = CurrentTarget()) _danger = target->Position();
  if (Vec3::Distance(GetNode().Position(), _danger) >= fleeDistance || _moodTime > fleeTime) {
    // It does not go back there, and takes up neither its round nor its sunbath again.
    walk.wanderCenter = walk.startingPosition = GetNode().Position();
    if (isAtLiberty) walk.ChangeWanderType(WanderType::Dynamic), show.StopLoopEmoteAnimation();
    return ClearTarget();
  }
  walk.RunFrom(_danger);
}

// --- noises ---

bool NpcBrain::MayRunFromNoise() const {
  return isAtLiberty && !_isDead && _isActivated && behaviour == Behaviour::Passive &&
         confidence == Confidence::Coward && !retainsBehaviour && !walk.FollowTarget();
}

// Most are off within a moment; a few of those who are near cower first.
void NpcBrain::Hear(Vec3 noise) {
  constexpr float kCowerers = 0.4f, kNear = 0.5f;               // shares of those near, and of its hearing
  constexpr float kQuickest = 0.1f, kSlowest = 0.8f;            // s
  constexpr float kShortestCower = 1.2f, kLongestCower = 2.2f;  // s
  const Vec3 position = GetNode().Position();
  const float distance = Vec3::Distance(noise, position);
  if (distance > senses.hearing || !MayRunFromNoise()) return;
  const bool isFrightened = IsFleeing() || _untilFlight;
  // Between two who shoot at each other it runs from the nearer one.
  if (!isFrightened || distance < Vec3::Distance(_danger, position)) _danger = noise;
  if (IsFleeing()) _moodTime = 0;
  if (isFrightened) return;
  engine::Rng& random = engine::TheRandom();
  const bool cowers = !_isHelpless && distance < kNear * senses.hearing && random.Chance(kCowerers);
  _untilFlight = cowers ? random.Range(kShortestCower, kLongestCower) : random.Range(kQuickest, kSlowest);
  if (cowers) show.PlayEmoteAnimation(startledEmote);
}

void NpcBrain::TakeFright(float delta) {
  if (!_untilFlight || (*_untilFlight -= delta) > 0) return;
  _untilFlight.reset();
  if (_mood == Mood::Calm && MayRunFromNoise()) SetMood(Mood::Fleeing);
}

// --- health ---

Node* NpcBrain::LastAttacker() const { return _lastBlow.attacker.Get(); }

void NpcBrain::Damage(int amount, TargetType attackerType, Node* attacker, int ragdollForce, bool critical) {
  if (_isDead || ignoresDamage || (damageFilter && !damageFilter(attacker))) return;
  if (attacker && attacker == walk.FollowTarget() && !allowFollowerDamage) return;
  amount = std::max(amount, 0);
  currentHealth = std::max(currentHealth - amount, 0);
  _lastBlow = {amount, attackerType, attacker, ragdollForce, critical};
  OnDamage(amount);
  if (_isDead) return;  // a listener has killed it
  if (currentHealth <= 0) {
    auto hook = lethalDamageOverride;  // it may take itself out
    if (!hook || !hook(*this)) Kill();
    return;
  }
  if (amount == 0) return;  // a brush is no attack
  show.Flinch();
  AnswerBlow(LastAttacker());
}

void NpcBrain::AnswerBlow(Node* attacker) {
  if (!attacker || attacker == &GetNode() || retainsBehaviour || NpcTargets::IsIgnored(*attacker)) return;
  if (IsControlledByEffect() || behaviour == Behaviour::Pet || behaviour == Behaviour::Tutorial_Active_02)
    return;
  if (IsAfraid()) return FleeFromTarget(attacker);
  Target other(attacker);
  bool isFriend =
      attacker == walk.FollowTarget() || (other.Brain() && faction != 0 && other.Brain()->faction == faction);
  bool isBehind = Vec3::Dot(attacker->Position() - GetNode().Position(), GetNode().Forward()) < 0;
  if (isFriend || !other.CanBeHurt() || (dontAttackBehind && isBehind)) return;
  OverrideCombatTarget(attacker);
}

void NpcBrain::Kill() {
  if (_isDead) return;
  ReturnToDefaultState();
  _isDead = true;
  _moodTime = 0;
  currentHealth = 0;
  walk.Stand();
  _agent.SetEnabled(false);
  _animator.Die();
  show.PutEverythingAway();
  OnDeath();
}

}  // namespace npc
