#include "game/npc/brain/brain_combat.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/brain/npc_effects.h"
#include "game/npc/brain/npc_projectile.h"
#include "game/npc/model/npc_animator.h"

namespace npc {

using engine::Node;
using engine::Vec3;

namespace {

constexpr float kReaction = 0.6f;     // s from the start of a fight to its first attack, at least
constexpr float kPlainAttack = 0.8f;  // s, for a body without a motion for it
constexpr float kAimed = 20;          // degrees off its target at which it may begin
constexpr float kReachSlack = 0.25f;  // m by which a blow reaches farther than it was begun from
constexpr float kMeleeApproach = 0.6f,
                kRangedApproach = 0.75f;  // of its reach: how near it goes once it must move

float HitTime(const engine::Motion* motion) {
  if (!motion) return kPlainAttack / 2;
  for (const engine::MotionMark& mark : motion->marks) {
    if (mark.name == "Hit") return mark.time;
  }
  return motion->length / 2;
}

float AngleTo(const Node& node, Vec3 point) {
  return Vec3::Angle(node.Forward(), (point - node.Position()).Flat());
}

}  // namespace

void BrainCombat::Reset(const CombatSettings& settings) {
  static_cast<CombatSettings&>(*this) = settings;
  TakeWeapon(weaponTypeSwitcher == WeaponType::Melee ? WeaponType::Melee : WeaponType::Ranged);
  attackTimer = 0;
  nextAttackIndex = -1;
  isLedByOthers = false;
  CancelAttack();
}

void BrainCombat::TakeWeapon(WeaponType weapon) {
  _weapon = weapon;
  attackDistance = weapon == WeaponType::Ranged ? rangedDistance : meleeDistance;
  tooCloseDistance = weapon == WeaponType::Ranged ? rangedTooClose : meleeTooClose;
}

void BrainCombat::ChooseWeapon() {
  constexpr float kLeeway = 1;  // m, or it would juggle them at the border
  WeaponType wanted = weaponTypeSwitcher;
  if (wanted == WeaponType::Both && (offensiveAbilities.empty() || meleeAttacks.empty())) {
    wanted = offensiveAbilities.empty() ? WeaponType::Melee : WeaponType::Ranged;
  } else if (wanted == WeaponType::Both) {
    float border = float(switchWeaponDistance) +
                   (_weapon == WeaponType::Melee && switchWeaponDistance > 0 ? kLeeway : 0);
    wanted = _brain.senses.DistanceFromTarget() < border ? WeaponType::Melee : WeaponType::Ranged;
  }
  if (wanted == _weapon) return;
  TakeWeapon(wanted);
  OnWeaponTypeSwitched(wanted);
}

void BrainCombat::Begin() {
  ChooseWeapon();
  _isClosingIn = false;
  _roundWay = _roundTurns = 0;
  // Not all of a gang fire in the same instant.
  attackTimer = Interval() - kReaction * engine::TheRandom().Range(1.0f, 1.8f);
}

void BrainCombat::Fight() {
  const BrainSenses& senses = _brain.senses;
  if (!IsAttacking()) ChooseWeapon();
  if (IsAttacking() && !_attack.isRunning) {
    _brain.walk.Stand();
    _brain.walk.Face(senses.TargetPoint());
    return;
  }
  CloseIn();
  bool canReach = senses.DistanceFromTarget() <= attackDistance && !senses.IsTargetObstructed();
  if (!canReach) {
    attackTimer = std::min(attackTimer, Interval());  // StepIntoView counts on from there
    _roundWay = _roundTurns = 0;
  }
  if (!canReach || IsAttacking() || StepIntoView() || attackTimer < Interval()) return;
  _brain.walk.Face(senses.TargetPoint());
  if (AngleTo(_brain.GetNode(), senses.TargetPoint()) <= kAimed) StartAttack();
}

void BrainCombat::CloseIn() {
  const BrainSenses& senses = _brain.senses;
  BrainWalk& walk = _brain.walk;
  float distance = senses.DistanceFromTarget();
  float near = attackDistance * (_weapon == WeaponType::Ranged ? kRangedApproach : kMeleeApproach);
  _isClosingIn = senses.IsTargetObstructed() || distance > (_isClosingIn ? near : attackDistance);
  if (_isClosingIn) {
    // Whatever it was told, it must not stop out of reach.
    float& stop = _brain.Agent().stoppingDistance;
    if (!isLedByOthers) stop = std::min(stop, senses.IsTargetObstructed() ? 0 : near);
    return walk.GoTo(_brain.CurrentTarget()->Position());
  }
  walk.Stand();
  walk.Face(senses.TargetPoint());
  if (distance < tooCloseDistance) walk.StepBackFrom(_brain.CurrentTarget()->Position());
}

// Hand to hand nobody stays behind the player's back, where he is only felt: he goes round him and strikes there, or
// where he stands once the player has turned away for a while or there is no room. True while he holds his blow.
bool BrainCombat::StepIntoView() {
  constexpr float kInView = 35;       // degrees off the player's look
  constexpr float kPatience = 2;      // s
  constexpr float kQuick = 3;         // m/s
  constexpr float kRoom = 0.5f;       // m
  constexpr int kTurns = 2;           // before walls; then he strikes where he can
  constexpr float kBodyWidth = 0.6f;  // m; nobody goes round a car
  const Node* player = NpcTargets::Player();
  if (_weapon == WeaponType::Ranged || isLedByOthers || !player || _brain.CurrentTarget() != player)
    return false;
  const Vec3 position = _brain.GetNode().Position(), middle = player->Position();
  const Vec3 from = (position - middle).Flat(), look = player->Forward().Flat();
  if ((_brain.senses.TargetPoint() - middle).Flat().Length() > kBodyWidth) return false;
  if (Vec3::Angle(from, look) <= kInView) {
    _roundWay = _roundTurns = 0;
    return false;
  }
  if (_roundWay == 0) _roundWay = Vec3::Cross(from, look).y < 0 ? -1 : 1;
  const engine::NavAgent& agent = _brain.Agent();
  const Vec3 aside = engine::Quat::Yaw(90 * float(_roundWay)) * from.Normalized();
  const bool isWalled =
      _roundTurns < kTurns &&
      engine::TheNavigation().Raycast(position, position + aside * kRoom, agent.agentType, agent.areaMask);
  if (isWalled) _roundWay = -_roundWay, ++_roundTurns;
  _brain.walk.StepAside(aside, std::min(kQuick, _brain.walk.runSpeed));
  return _roundTurns < kTurns && attackTimer < Interval() + kPatience;
}

void BrainCombat::StartAttack() {
  engine::Rng& random = engine::TheRandom();
  if (_weapon == WeaponType::Ranged) {
    if (offensiveAbilities.empty()) return;
    const RangedAbility* ability =
        offensiveAbilities[size_t(random.Range(0, int(offensiveAbilities.size())))];
    if (!ability) return;
    _attack = {.length = float(ability->shots) * ability->shotInterval,
               .ability = ability,
               .shotsLeft = ability->shots};
    attackTimer = 0;
  } else if (!runningAttacks.empty() && _brain.Agent().Velocity().Length() > _brain.walk.walkSpeed) {
    StartBlow(runningAttacks[size_t(random.Range(0, int(runningAttacks.size())))], true);
  } else {
    StartMeleeAttack();
  }
}

bool BrainCombat::StartMeleeAttack(bool onTheRun) {
  if (meleeAttacks.empty() || IsAttacking() || _brain.IsDead() || _brain.IsHelpless()) return false;
  int count = int(meleeAttacks.size());
  int index =
      nextAttackIndex >= 0 ? std::min(nextAttackIndex, count - 1) : engine::TheRandom().Range(0, count);
  StartBlow(meleeAttacks[size_t(index)], onTheRun);
  return true;
}

void BrainCombat::StartBlow(const MeleeAttack& blow, bool isRunning) {
  NpcAnimator& animator = _brain.Animator();
  animator.parameters.AttackIndex = blow.animation + 1;
  const engine::Motion* motion = animator.Attack();
  _attack = {.hitTime = HitTime(motion),
             .length = motion ? motion->length : kPlainAttack,
             .isRunning = isRunning,
             .blow = blow};
  attackTimer = 0;
}

// The brain keeps the time itself: a body that nobody sees is not animated.
void BrainCombat::Tick(float delta) {
  attackTimer += delta;
  if (!IsAttacking()) return;
  _attack.time += delta;
  if (!_attack.hasLanded && _attack.time >= _attack.hitTime) _attack.ability ? Shoot() : Strike();
  if (_attack.hasLanded && _attack.time >= _attack.length) CancelAttack();
}

int BrainCombat::DrawDamage(int least, int most) const {
  return int(std::lround(float(engine::TheRandom().Range(least, most + 1)) * damageMultiplier));
}

void BrainCombat::Strike() {
  _attack.hasLanded = true;
  MeleeAttack blow = _attack.blow;
  const BrainSenses& senses = _brain.senses;
  Target target = senses.GetTarget();
  Vec3 point = senses.TargetPoint();
  bool lands = _brain.IsFighting() && target.IsThere() &&
               senses.DistanceFromTarget() <= meleeDistance + kReachSlack &&
               AngleTo(_brain.GetNode(), point) <= damageAngle / 2 && !senses.IsHidden(target);
  PlayEffect(lands ? blow.impactEffect : core::EffectName::Whoosh, lands ? point : senses.Eyes());
  if (lands) target.Hurt(DrawDamage(blow.minDamage, blow.maxDamage), &_brain.GetNode());
  OnAttack();
}

void BrainCombat::Shoot() {
  const RangedAbility& ability = *_attack.ability;
  _attack.hitTime += ability.shotInterval;
  _attack.hasLanded = --_attack.shotsLeft <= 0;
  const BrainSenses& senses = _brain.senses;
  if (!senses.GetTarget().IsThere()) return;
  // A muzzle that pokes through a wall, or that no pose has raised, is no place to start from.
  Vec3 chest = Vec3::Lerp(_brain.GetNode().Position(), senses.Eyes(), 0.85f);
  bool isRaised = rangedAttackPoint && _brain.Animator().IsPosing();
  Vec3 from = isRaised && !IsCoverBetween(chest, rangedAttackPoint->Position())
                  ? rangedAttackPoint->Position()
                  : chest;
  Vec3 way = (senses.TargetPoint() - from).Normalized();
  way += engine::TheRandom().InsideSphere() * std::tan(ability.spread * engine::kDegToRad);
  NpcProjectile::Fire(
      {&ability, &_brain, senses.GetTarget(), DrawDamage(ability.minDamage, ability.maxDamage)}, from, way);
  _brain.Animator().Shoot();
  OnAttack();
}

}  // namespace npc
