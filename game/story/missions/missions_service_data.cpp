#include "game/story/missions/missions_service_data.h"

#include "engine/data/archive.h"
#include "game/core/time/worker_settings.h"
#include "game/npc/spawning/spawn_settings.h"

ENGINE_ASSET(story::MissionsServiceData);

namespace story {

void MissionsServiceData::Fields(engine::Archive& a) {
  a("missionWorker", missionWorker)("headOffset", headOffset)("headCurrencyOffset", headCurrencyOffset)(
      "headEnemyOffset", headEnemyOffset)("vehicleBodyOffset", vehicleBodyOffset)(
      "dialogueDistance", dialogueDistance)("dialogueAngle", dialogueAngle)(
      "voiceFadeDuration", voiceFadeDuration)("voiceVolume", voiceVolume)(
      "startupMissionDelay", startupMissionDelay)("readyMissionDelay", readyMissionDelay)(
      "missionWithRewardCompleteDelay", missionWithRewardCompleteDelay)("parkingDistance", parkingDistance)(
      "enemiesReleaseSettings", enemiesReleaseSettings);
}

}  // namespace story
