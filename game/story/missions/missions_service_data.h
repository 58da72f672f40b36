#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace story {

// Not built yet: the missions and their characters.
class MissionsServiceData : public engine::Asset {
 public:
  // the handler's worker loop; its rate is the tick of the missions' update loop
  core::WorkerSettings* missionWorker = nullptr;
  float headOffset = 1.5f;         // metres; height of a character's head icon
  float headCurrencyOffset = 3;    // metres; height of a character's token icon
  float headEnemyOffset = 2.1f;    // metres; height of an enemy's icon
  float vehicleBodyOffset = 1;     // metres; height of a mission car's icon
  float dialogueDistance = 3;      // metres; distance within which the walking player can talk to a character
  float dialogueAngle = 45;        // degrees; facing angle for that interaction
  float voiceFadeDuration = 0.5f;  // seconds; fade of a character's voice
  float voiceVolume = 0.9f;        // volume of a character's voice
  // seconds; delay before the save after a completed mission and before every mission start but the
  // first in the gameplay scene
  float startupMissionDelay = 3;
  float readyMissionDelay = 1;  // seconds; delay before the first mission start in the gameplay scene
  float missionWithRewardCompleteDelay = 5;  // seconds; wait between the closing event and the complete event
  float parkingDistance = 5;  // metres; a stolen car counts as parked within this distance of its place
  // release rule of mission enemies out of view
  npc::UnitReleaseSettings* enemiesReleaseSettings = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace story
