/*
 * Ties the keys of the mind and ability data to the fields that the brain's parts run on.
 * BrainSettings reads its five groups in turn, each through its own Fields, on top of whatever
 * another mind has lent it. Check then reports values with which a brain could not work. The
 * quoted keys belong to the data and several differ from the member's name, so a member can be
 * renamed freely but a key can't.
 */
#include "game/npc/brain/brain_settings.h"

#include "engine/audio/audio.h"
#include "engine/data/archive.h"

ENGINE_ASSET(npc::BrainSettings);
ENGINE_ASSET(npc::RangedAbility);

namespace npc {

void TemperSettings::Fields(engine::Archive& a) {
  a("health", startingHealth)("behaviour", startingBehaviour)("confidence", startingConfidence);
  a("playerRelation", playerRelation)("faction", faction);
  a("fleeHealthPercent", fleeHealthPercent)("fleeDistance", fleeDistance)("fleeTime", fleeTime);
  a("warningTime", warningTime)("warningEmote", warningEmote)("startledEmote", startledEmote);
  a("retainsBehaviour", retainsBehaviour)("dontAttackBehind", dontAttackBehind);
  a("allowFollowerDamage", allowFollowerDamage)("optimizedState", optimizedState);
  a("shutDownDelay", shutDownDelay)("hitPointHeight", hitPointHeight);
}

void WalkSettings::Fields(engine::Archive& a) {
  a("wanderType", wanderType)("waypointType", waypointType)("movementState", startingMovementState);
  // walkSpeed is also the border for running attacks: BrainCombat draws one when the agent moves
  // faster than this.
  a("walkSpeed", walkSpeed)("runSpeed", runSpeed);
  a("stoppingDistance", stoppingDistance)("followingStoppingDistance", followingStoppingDistance);
  a("wanderRadius", wanderRadius)("minWaitTime", minWaitTime)("maxWaitTime", maxWaitTime);
  a("movingTurnSpeed", movingTurnSpeed)("stationaryTurnSpeed", stationaryTurnSpeed);
  a("combatTurnSpeed", combatTurnSpeed)("turnInPlaceAngle", turnInPlaceAngle);
}

void SenseSettings::Fields(engine::Archive& a) {
  a("hearing", hearing)("detectionRadius", detectionRadius)("viewAngle", viewAngle)("eyeHeight", eyeHeight);
  a("maxChaseDistance", maxChaseDistance)("enemyFactions", enemyFactions);
}

void MeleeAttack::Fields(engine::Archive& a) {
  // animation counts from 0, but StartBlow hands the animator one more: 2 becomes AttackIndex 3.
  // Both damage bounds can be drawn.
  a("animation", animation)("minDamage", minDamage)("maxDamage", maxDamage)("impactEffect", impactEffect);
}

void RangedAbility::Fields(engine::Archive& a) {
  a("minDamage", minDamage)("maxDamage", maxDamage)("speed", speed)("spread", spread)("lifetime", lifetime);
  // An attack lasts shots times shotInterval: 3 shots at 0.12 make 0.36 s. That product must be
  // above 0, since BrainCombat takes a length of 0 for no attack and would not fire.
  a("shots", shots)("shotInterval", shotInterval)("color", color)("sound", sound)("impactEffect",
                                                                                  impactEffect);
}

void CombatSettings::Fields(engine::Archive& a) {
  a("weapon", weaponTypeSwitcher)("switchWeaponDistance", switchWeaponDistance);
  a("meleeDistance", meleeDistance)("meleeInterval", meleeInterval)("meleeTooClose", meleeTooClose);
  a("rangedDistance", rangedDistance)("rangedInterval", rangedInterval)("rangedTooClose", rangedTooClose);
  // damageAngle is the full width, so 100 lets a blow land up to 50 degrees off. The multiplier
  // works on the drawn damage, which is then rounded: 9 times 1.5 gives 14.
  a("damageAngle", damageAngle)("damageMultiplier", damageMultiplier);
  a("meleeAttacks", meleeAttacks)("runningAttacks", runningAttacks)("abilities", offensiveAbilities);
  a("meleeStance", meleeStance)("rangedStance", rangedStance)("fleeStance", fleeStance);
}

void ShowSettings::Fields(engine::Archive& a) {
  a("idleCount", idleCount)("minIdleTime", minIdleTime)("maxIdleTime", maxIdleTime);
  a("usesHitAnimations", usesHitAnimations)("footstepSounds", footstepSounds);
  a("walkFootstepVolume", walkFootstepVolume)("runFootstepVolume", runFootstepVolume)(
      "voiceGroup", voiceGroup, engine::MayBeMissing);
}

void BrainSettings::Fields(engine::Archive& a) {
  BrainSettings* like = nullptr;
  // Must be read before the groups: the copy fills all five, then this mind's own values overwrite
  // theirs. The other way round the copy would wipe them out. The pointer is not kept, so later
  // changes to the other mind do not reach this one.
  a("like", like, engine::MayBeMissing);
  if (like)
    temper = like->temper, walk = like->walk, senses = like->senses, combat = like->combat, show = like->show;
  a("temper", temper)("walk", walk)("senses", senses)("combat", combat)("show", show);
}

void BrainSettings::Check(const std::function<void(std::string)>& report) const {
  if (temper.startingHealth < 1) report("temper.health must be at least 1");
  // Holds for Both as well as Ranged. With Ranged alone StartAttack would return without a shot;
  // with Both, ChooseWeapon would fall back to blows.
  if (combat.weaponTypeSwitcher != WeaponType::Melee && combat.offensiveAbilities.empty()) {
    report("combat.abilities: it shoots, but with nothing");
  }
}

}  // namespace npc
