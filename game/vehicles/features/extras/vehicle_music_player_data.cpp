/*
 * Registers the radio settings as an engine asset and ties each to its archive key. The playlist
 * and the worker settings are pointers to objects defined elsewhere, while the volumes and times
 * are plain numbers.
 */
#include "game/vehicles/features/extras/vehicle_music_player_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/time/worker_settings.h"

ENGINE_ASSET(vehicles::VehicleMusicPlayerData);

namespace vehicles {

void VehicleMusicPlayerData::Fields(engine::Archive& a) {
  a("playlist", playlist)("maxVolume", maxVolume)("mutedVolume", mutedVolume)("playerWorker", playerWorker)(
      "fadeDuration", fadeDuration)("playDelay", playDelay)(
      "missionCompleteMuteDuration", missionCompleteMuteDuration)("missionFailMuteDuration",
                                                                  missionFailMuteDuration);
}

}  // namespace vehicles
