/*
 * Holds the tunable side of damage: which effect a hit or explosion shows, and pointers to the
 * parameters of each kind of blast. The effects and plain numbers carry defaults, whereas the
 * pointers start null and are not freed by this class. DamageHandler keeps a const reference to
 * one such object, so the object has to outlive the handler.
 */
#pragma once

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/scene/damage/destruction_settings.h"

namespace scene {

// Effects and strengths of hits and explosions.
class DamageManagerData : public engine::Asset {
 public:
  float defaultForce = 50;
  core::EffectName physicalHitEffect = core::EffectName::PunchHit;
  EffectEventChannel* onEffect = nullptr;
  core::EffectName secondaryHumanHitEffect = core::EffectName::GoofyHit;
  float secondaryHitEffectChance = 0.2f;
  // A share despite its name: 0.05 means 5 %, which is 5 points when set against
  // DamageHandler::FatalDamage of 100.
  float minimumDamagePercent = 0.05f;  // of a deadly collision; a softer one is a mere shove
  core::EffectName bigExplosionEffect = core::EffectName::BigExplosion;
  ExplosionParameters* bigExplosionParameters = nullptr;
  core::EffectName grenadeExplosionEffect = core::EffectName::GrenadeExplosion;
  ExplosionParameters* grenadeExplosionParameters = nullptr;
  core::EffectName rocketExplosionEffect = core::EffectName::RocketExplosion;
  ExplosionParameters* rocketExplosionParameters = nullptr;
  // This kind and the three after it have no effect field of their own here; TryExplode takes
  // effect and parameters as separate arguments.
  ExplosionParameters* jetRocketExplosionParameters = nullptr;
  ExplosionParameters* grumloExplosionParameters = nullptr;
  ExplosionParameters* spiderExplosionParameters = nullptr;
  ExplosionParameters* deerExplosionParameters = nullptr;
  // Starts equal to rocketExplosionEffect but is a field of its own, so either can change without
  // the other.
  core::EffectName robotRocketExplosionEffect = core::EffectName::RocketExplosion;
  ExplosionParameters* robotRocketExplosionParameters = nullptr;
  core::EffectName aoeExplosionEffect = core::EffectName::AoeExplosion;
  ExplosionParameters* aoeExplosionParameters = nullptr;
  core::EffectName iceExplosionEffect = core::EffectName::IceExplosion;
  ExplosionParameters* iceExplosionParameters = nullptr;
  core::EffectName zombieCapsuleExplosionEffect = core::EffectName::ZombieCapsuleExplosion;
  ExplosionParameters* zombieCapsuleExplosionParameters = nullptr;
  core::EffectName laserExplosionEffect = core::EffectName::LaserExplosionShot;
  ExplosionParameters* laserExplosionParameters = nullptr;
  core::EffectName pumpkinDetonationEffect = core::EffectName::PumpkinDetonation;
  // Two sets of parameters stand beside the single pumpkin effect above.
  ExplosionParameters* pumpkinExplosionParameters = nullptr;
  ExplosionParameters* pumpkinDetonationParameters = nullptr;
  core::TemplateReference damageNumberShotRegular;
  // The capital letters of these last three recur in their archive keys.
  ExplosionParameters* MineExplosionParameters = nullptr;
  ExplosionParameters* PetSludgeExplosionParameters = nullptr;
  ExplosionParameters* GuardSludgeExplosionParameters = nullptr;

  core::EffectName PrimaryHitEffect() const { return physicalHitEffect; }
  core::EffectName SecondaryHitEffect() const { return secondaryHumanHitEffect; }
  // A pet's rocket explodes as a robot's does.
  core::EffectName PetsRocketExplosionEffect() const { return robotRocketExplosionEffect; }
  // The very pointer of the robot's field, null included: a change made for robots reaches pets
  // too.
  ExplosionParameters* PetsRocketExplosionParameters() const { return robotRocketExplosionParameters; }
  void Fields(engine::Archive& a) override;
};

}  // namespace scene
