#pragma once

#include "engine/content/asset.h"
#include "game/core/destruction_settings.h"
#include "game/core/enums.h"
#include "game/core/forward.h"

namespace core {

// Effects and strengths of hits and explosions.
class DamageManagerData : public engine::Asset {
 public:
  float defaultForce = 50;
  EffectName physicalHitEffect = EffectName::PunchHit;
  EffectEventChannel* onEffect = nullptr;
  EffectName secondaryHumanHitEffect = EffectName::GoofyHit;
  float secondaryHitEffectChance = 0.2f;
  float minimumDamagePercent = 0.05f;  // at the rim of an explosion
  EffectName bigExplosionEffect = EffectName::BigExplosion;
  ExplosionParameters* bigExplosionParameters = nullptr;
  EffectName grenadeExplosionEffect = EffectName::GrenadeExplosion;
  ExplosionParameters* grenadeExplosionParameters = nullptr;
  EffectName rocketExplosionEffect = EffectName::RocketExplosion;
  ExplosionParameters* rocketExplosionParameters = nullptr;
  ExplosionParameters* jetRocketExplosionParameters = nullptr;
  ExplosionParameters* grumloExplosionParameters = nullptr;
  ExplosionParameters* spiderExplosionParameters = nullptr;
  ExplosionParameters* deerExplosionParameters = nullptr;
  EffectName robotRocketExplosionEffect = EffectName::RocketExplosion;
  ExplosionParameters* robotRocketExplosionParameters = nullptr;
  EffectName aoeExplosionEffect = EffectName::AoeExplosion;
  ExplosionParameters* aoeExplosionParameters = nullptr;
  EffectName iceExplosionEffect = EffectName::IceExplosion;
  ExplosionParameters* iceExplosionParameters = nullptr;
  EffectName zombieCapsuleExplosionEffect = EffectName::ZombieCapsuleExplosion;
  ExplosionParameters* zombieCapsuleExplosionParameters = nullptr;
  EffectName laserExplosionEffect = EffectName::LaserExplosionShot;
  ExplosionParameters* laserExplosionParameters = nullptr;
  EffectName pumpkinDetonationEffect = EffectName::PumpkinDetonation;
  ExplosionParameters* pumpkinExplosionParameters = nullptr;
  ExplosionParameters* pumpkinDetonationParameters = nullptr;
  TemplateReference damageNumberShotRegular;
  ExplosionParameters* MineExplosionParameters = nullptr;
  ExplosionParameters* PetSludgeExplosionParameters = nullptr;
  ExplosionParameters* GuardSludgeExplosionParameters = nullptr;

  EffectName PrimaryHitEffect() const { return physicalHitEffect; }
  EffectName SecondaryHitEffect() const { return secondaryHumanHitEffect; }
  // A pet's rocket explodes as a robot's does.
  EffectName PetsRocketExplosionEffect() const { return robotRocketExplosionEffect; }
  ExplosionParameters* PetsRocketExplosionParameters() const { return robotRocketExplosionParameters; }
  void Fields(engine::Archive& a) override;
};

}  // namespace core
