#pragma once
// What kind of mind somebody has (content/people/minds.json). Each brain works on a copy of its own, so features
// change these fields freely; a reset brings the asset's values back. Metres, seconds and degrees.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/base/enums.h"
#include "game/npc/brain/brain_types.h"

namespace engine {
class AudioClip;
class MixerGroup;
}  // namespace engine

namespace npc {

struct TemperSettings {
  int startingHealth = 100;
  Behaviour startingBehaviour = Behaviour::Passive;
  Confidence startingConfidence = Confidence::Coward;
  Relation playerRelation = Relation::Neutral;
  int faction = 0;
  float fleeHealthPercent = 15;  // a brave one runs from here down
  float fleeDistance = 25;       // where it feels safe again
  float fleeTime = 15;           // after which it calms down anyway
  float warningTime = 3;         // of a cautious one
  int warningEmote = 8;
  int startledEmote = -1;            // of whoever has just heard a shot, before it runs
  bool retainsBehaviour = false;     // being hurt changes nothing about what it does
  bool dontAttackBehind = false;     // it does not turn on who hurts it from behind
  bool allowFollowerDamage = false;  // whom it follows can hurt it
  OptimizedState optimizedState = OptimizedState::Active;
  int shutDownDelay = 3;        // from its death until it switches itself off
  float hitPointHeight = 1.2f;  // where others aim
  void Fields(engine::Archive& a);
};

struct WalkSettings {
  WanderType wanderType = WanderType::Dynamic;
  WaypointType waypointType = WaypointType::Loop;
  MovementState startingMovementState = MovementState::Walk;
  float walkSpeed = 1.5f, runSpeed = 4.5f;  // m/s
  float stoppingDistance = 0.3f;
  float followingStoppingDistance = 2.5f;
  int wanderRadius = 12;
  float minWaitTime = 2, maxWaitTime = 6;  // at each point of dynamic wandering
  float movingTurnSpeed = 300, stationaryTurnSpeed = 200, combatTurnSpeed = 420;  // degrees a second
  float turnInPlaceAngle = 100;  // for a sharper turn than this it all but stops
  void Fields(engine::Archive& a);
};

struct SenseSettings {
  float hearing = 0;  // how far off a shot or a blast may be; 0: deaf
  float detectionRadius = 12;
  float viewAngle = 240;  // from side to side
  float eyeHeight = 1.6f;
  int maxChaseDistance = 40;
  std::vector<int> enemyFactions;
  void Fields(engine::Archive& a);
};

struct MeleeAttack {
  int animation = 0;  // 0 is the motion "Attack1"
  int minDamage = 8, maxDamage = 12;
  core::EffectName impactEffect = core::EffectName::PunchHit;
  void Fields(engine::Archive& a);
};

// A kind of shot.
class RangedAbility : public engine::Asset {
 public:
  int minDamage = 5, maxDamage = 5;
  float speed = 35;  // m/s
  float spread = 2;  // degrees by which it may miss
  float lifetime = 2;
  int shots = 1;  // in one attack
  float shotInterval = 0.12f;
  engine::Color color = engine::Color::Hex(0xFFD98A);  // of the tracer
  engine::AudioClip* sound = nullptr;
  core::EffectName impactEffect = core::EffectName::None;
  void Fields(engine::Archive& a) override;
};

struct CombatSettings {
  WeaponType weaponTypeSwitcher = WeaponType::Melee;  // what it has
  int switchWeaponDistance = 3;                       // with both: nearer than this it strikes
  float meleeDistance = 1.8f, meleeInterval = 1.5f;
  float rangedDistance = 20, rangedInterval = 1.2f;
  float meleeTooClose = 0.6f, rangedTooClose = 2.5f;  // nearer than this it steps back
  float damageAngle = 100;                            // before it, from side to side, in which a blow lands
  float damageMultiplier = 1;                         // on all that it deals
  std::vector<MeleeAttack> meleeAttacks, runningAttacks;
  std::vector<RangedAbility*> offensiveAbilities;
  std::string meleeStance = "Fists", rangedStance = "Pistol", fleeStance = "Panic";  // motions
  void Fields(engine::Archive& a);
};

struct ShowSettings {
  int idleCount = 0;  // how many of its body's idles it picks from; 0: all
  float minIdleTime = 6, maxIdleTime = 14;
  bool usesHitAnimations = true;
  std::vector<engine::AudioClip*> footstepSounds;
  float walkFootstepVolume = 0.25f, runFootstepVolume = 0.5f;
  engine::MixerGroup* voiceGroup = nullptr;
  void Fields(engine::Archive& a);
};

class BrainSettings : public engine::Asset {
 public:
  TemperSettings temper;
  WalkSettings walk;
  SenseSettings senses;
  CombatSettings combat;
  ShowSettings show;

  // "like" names another mind, whose values hold where this one gives none.
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace npc
