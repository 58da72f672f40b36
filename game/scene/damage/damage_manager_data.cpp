/*
 * Hands each tunable value of DamageManagerData to an engine::Archive under a string key. The
 * defaults stand in the class itself; what happens here is only the pairing of keys and members.
 * Fields neither checks nor changes a value on its own account.
 */
#include "game/scene/damage/damage_manager_data.h"

#include "engine/data/archive.h"
#include "game/scene/damage/destruction_settings.h"

// Stands outside the namespace, hence the qualified name.
ENGINE_ASSET(scene::DamageManagerData);

namespace scene {

// Every data member in the header has its pair here. A new member needs one as well, since the
// archive learns of a field only through this list.
void DamageManagerData::Fields(engine::Archive& a) {
  // Each call returns something that can be called again, so the whole list is one expression with
  // a single semicolon at its end. The key is a separate string: renaming a member leaves it as it
  // was, while editing it changes the name the archive is given.
  a("defaultForce", defaultForce)("physicalHitEffect", physicalHitEffect)("onEffect", onEffect)(
      "secondaryHumanHitEffect", secondaryHumanHitEffect)(
      "secondaryHitEffectChance", secondaryHitEffectChance)("minimumDamagePercent", minimumDamagePercent)(
      "bigExplosionEffect", bigExplosionEffect)("bigExplosionParameters", bigExplosionParameters)(
      "grenadeExplosionEffect", grenadeExplosionEffect)("grenadeExplosionParameters",
                                                        grenadeExplosionParameters)(
      "rocketExplosionEffect", rocketExplosionEffect)("rocketExplosionParameters", rocketExplosionParameters)(
      "jetRocketExplosionParameters", jetRocketExplosionParameters)("grumloExplosionParameters",
                                                                    grumloExplosionParameters)(
      "spiderExplosionParameters", spiderExplosionParameters)("deerExplosionParameters",
                                                              deerExplosionParameters)(
      "robotRocketExplosionEffect", robotRocketExplosionEffect)("robotRocketExplosionParameters",
                                                                robotRocketExplosionParameters)(
      "aoeExplosionEffect", aoeExplosionEffect)("aoeExplosionParameters", aoeExplosionParameters)(
      "iceExplosionEffect", iceExplosionEffect)("iceExplosionParameters", iceExplosionParameters)(
      "zombieCapsuleExplosionEffect", zombieCapsuleExplosionEffect)("zombieCapsuleExplosionParameters",
                                                                    zombieCapsuleExplosionParameters)(
      "laserExplosionEffect", laserExplosionEffect)("laserExplosionParameters", laserExplosionParameters)(
      "pumpkinDetonationEffect", pumpkinDetonationEffect)(
      "pumpkinExplosionParameters", pumpkinExplosionParameters)("pumpkinDetonationParameters",
                                                                pumpkinDetonationParameters)(
      "damageNumberShotRegular", damageNumberShotRegular)("MineExplosionParameters", MineExplosionParameters)(
      "PetSludgeExplosionParameters", PetSludgeExplosionParameters)("GuardSludgeExplosionParameters",
                                                                    GuardSludgeExplosionParameters);
}

}  // namespace scene
