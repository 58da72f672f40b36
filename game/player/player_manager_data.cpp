/*
 * Names the fields of the player's settings for the archive, one chained call for each.
 */
#include "game/player/player_manager_data.h"

#include "engine/audio/audio.h"
#include "engine/data/archive.h"
#include "game/player/movement/player_settings.h"
#include "game/vehicles/features/driving/vehicle_ejection_config.h"

ENGINE_ASSET(player::PlayerManagerData);

namespace player {

// The quoted names are the keys of the stored data, capitals included, as with "ModelViewPrefab".
// A member may be renamed freely, but a changed string no longer matches assets saved under the
// old one. A new member needs its own entry here, or the archive does not see it.
void PlayerManagerData::Fields(engine::Archive& a) {
  // Only the skin carries the mark that it may be missing.
  a("defaultSkin", defaultSkin, engine::MayBeMissing)("maxTmpOwningItems", maxTmpOwningItems)(
      "unOwningExpireTime", unOwningExpireTime)("cameraExplosionShakeIntensity",
                                                cameraExplosionShakeIntensity)("cameraExplosionShakeDuration",
                                                                               cameraExplosionShakeDuration)(
      "cameraExplosionRadiusMultiplier", cameraExplosionRadiusMultiplier)("playerVehicleAudioChannel",
                                                                          playerVehicleAudioChannel)(
      "generalVehicleAudioChannel", generalVehicleAudioChannel)("vehicleOutdoorVolume", vehicleOutdoorVolume)(
      "vehicleIndoorVolume", vehicleIndoorVolume)("playerImmortalSettings", playerImmortalSettings)(
      "playerMapLimiterSettings", playerMapLimiterSettings)(
      "underWaterDamagePerSecond", underWaterDamagePerSecond)("ModelViewPrefab", ModelViewPrefab)(
      "VehicleEjectionConfig", VehicleEjectionConfig);
}

}  // namespace player
