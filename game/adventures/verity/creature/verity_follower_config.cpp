/*
 * Ties the fields of the two follower assets to their names in the content data. Fields hands each
 * name and its member to the archive, and Check reports what the follower cannot do without. The
 * controller reads the resulting values and does not change them.
 */
#include "game/adventures/verity/creature/verity_follower_config.h"

#include "engine/audio/clip.h"
#include "engine/data/archive.h"
#include "game/core/catalogues/unit_settings.h"

ENGINE_ASSET(adventures::VerityBotConfig);
ENGINE_ASSET(adventures::VerityFollowerConfig);

namespace adventures {

// The string is the key in the data and the second argument the member it belongs to. Renaming a
// key means changing the data too.
void VerityBotConfig::Fields(engine::Archive& a) {
  a("SorryClip", SorryClip)("AngryClip", AngryClip)("DefaultFace", DefaultFace)("ClosedEyesFace",
                                                                                ClosedEyesFace);
  a("HappyFace", HappyFace)("AngryFace", AngryFace);
}

// A member added to the class needs its pair here as well, or the archive does not learn of it.
void VerityFollowerConfig::Fields(engine::Archive& a) {
  a("Follower", Follower)("BotConfig", BotConfig)("FollowDistance", FollowDistance);
  a("MinimumPlayerDistance", MinimumPlayerDistance)("MinimumNpcHitSpeed", MinimumNpcHitSpeed);
  a("StartMovingDistance", StartMovingDistance)("StopMovingDistance", StopMovingDistance);
  a("TeleportDistance", TeleportDistance)("RollRadius", RollRadius);
  a("NavigationUpdateInterval", NavigationUpdateInterval)("WeaponImpactMultiplier", WeaponImpactMultiplier);
  a("MinimumVehicleHitSpeed", MinimumVehicleHitSpeed)("VehicleHitCooldown", VehicleHitCooldown);
  a("VehicleImpactSpeedMultiplier", VehicleImpactSpeedMultiplier);
  a("MaximumVehicleImpactSpeed", MaximumVehicleImpactSpeed)("VehicleDamage", VehicleDamage);
  a("VehicleImpactUpwardSpeed", VehicleImpactUpwardSpeed)("NpcHitCooldown", NpcHitCooldown);
  a("ApologyDuration", ApologyDuration)("ImpactRecoveryDuration", ImpactRecoveryDuration);
  a("ImpactRecoveryTimeout", ImpactRecoveryTimeout)("AngryFaceDuration", AngryFaceDuration);
  a("NavMeshSampleDistance", NavMeshSampleDistance);
}

void VerityFollowerConfig::Check(const std::function<void(std::string)>& report) const {
  // The controller dereferences BotConfig and asks the pool for Follower without testing either.
  if (!Follower || !BotConfig) report("Follower or BotConfig is missing");
}

}  // namespace adventures
