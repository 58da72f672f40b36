#include "game/story/missions/missions_service_data.h"

#include <set>

#include "engine/data/archive.h"
#include "game/core/time/worker_settings.h"
#include "game/npc/spawning/spawn_settings.h"
#include "game/story/missions/kinds/mission_composition.h"

ENGINE_ASSET(story::MissionsServiceData);

namespace story {
namespace {

// Enemies, cars and heard dialogues are kept by these ids.
void CheckIds(const std::vector<AbstractMissionData*>& missions, std::set<std::string>& ids,
              const AbstractMissionData::Report& report) {
  for (const AbstractMissionData* mission : missions) {
    if (!mission) continue;
    if (!ids.insert(mission->id).second) {
      report("the mission id \"" + mission->id + "\" is used twice");
    } else if (auto* composition = dynamic_cast<const MissionCompositionData*>(mission)) {
      CheckIds(composition->submissions, ids, report);
    }
  }
}

}  // namespace

void MissionsServiceData::Fields(engine::Archive& a) {
  a("missions", missions)("missionsActions", missionsActions)("characters", characters);
  a("missionWorker", missionWorker);
  a("dialogueSignTemplate", dialogueSignTemplate)("questionSignTemplate", questionSignTemplate);
  a("skullSignTemplate", skullSignTemplate)("explosionSignTemplate", explosionSignTemplate);
  a("killerSignTemplate", killerSignTemplate)("tokenSignTemplate", tokenSignTemplate);
  a("checkpointTemplate", checkpointTemplate)("trackCheckpointTemplate", trackCheckpointTemplate);
  a("headOffset", headOffset)("headCurrencyOffset", headCurrencyOffset)("headEnemyOffset", headEnemyOffset);
  a("vehicleBodyOffset", vehicleBodyOffset);
  a("dialogueDistance", dialogueDistance)("dialogueAngle", dialogueAngle);
  a("voiceFadeDuration", voiceFadeDuration)("voiceVolume", voiceVolume);
  a("readyMissionDelay", readyMissionDelay)("startupMissionDelay", startupMissionDelay);
  a("missionWithRewardCompleteDelay", missionWithRewardCompleteDelay);
  a("parkingDistance", parkingDistance)("checkpointNavigationDistance", checkpointNavigationDistance);
  a("enemiesAlertDistance", enemiesAlertDistance)("characterBoardingDistance", characterBoardingDistance);
  a("minPlayerBackDistance", minPlayerBackDistance)("minPlayerFrontDistance", minPlayerFrontDistance);
  a("minTeleportDistance", minTeleportDistance)("countCheckpointsOnTrack", countCheckpointsOnTrack);
  a("enemiesReleaseSettings", enemiesReleaseSettings)("vehiclesReleaseSettings", vehiclesReleaseSettings);
}

void MissionsServiceData::Check(const std::function<void(std::string)>& report) const {
  if (countCheckpointsOnTrack < 1) report("countCheckpointsOnTrack must be at least 1");
  if (missions.empty()) report("missions: the story needs at least one");
  std::set<std::string> ids;
  CheckIds(missions, ids, report);
}

}  // namespace story
