#pragma once
// The story in the order of play, its cast, and the numbers that all missions share.

#include "game/story/missions/mission_records.h"

namespace story {

class MissionsServiceData : public engine::Asset {
 public:
  // Saves hold a position in this list: add at the end, never reorder. Steps may come and go freely.
  std::vector<AbstractMissionData*> missions;
  MissionsLifetimeActionsData* missionsActions = nullptr;
  std::vector<MissionCharacterData> characters;
  core::WorkerSettings* missionWorker = nullptr;  // its rate is the tick of missions and controllers

  // --- signs. Heights in metres. ---
  core::TemplateReference dialogueSignTemplate, questionSignTemplate, skullSignTemplate,
      explosionSignTemplate, killerSignTemplate, tokenSignTemplate;
  core::TemplateReference checkpointTemplate;       // glows where somebody or something is to be brought
  core::TemplateReference trackCheckpointTemplate;  // a gate
  float headOffset = 1.5f;                          // above a character's head
  float headCurrencyOffset = 3;                     // of his token
  float headEnemyOffset = 2.1f;
  float vehicleBodyOffset = 1;  // above a car's roof

  // --- talking ---
  float dialogueDistance = 3;      // metres
  float dialogueAngle = 45;        // degrees within which both must face each other
  float voiceFadeDuration = 0.5f;  // seconds
  float voiceVolume = 0.9f;

  // --- waits, in seconds ---
  float readyMissionDelay = 1;               // before the scene's first mission
  float startupMissionDelay = 3;             // before each later one, and before the save after one
  float missionWithRewardCompleteDelay = 5;  // from the closing to the completion

  // --- distances, in metres ---
  float parkingDistance = 5;                // of a stolen car from its place
  float checkpointNavigationDistance = 30;  // between two gates, from which on the arrow shows
  float enemiesAlertDistance = 20;          // from an attack
  float characterBoardingDistance = 6;      // from which a hostage gets into the player's car
  float minPlayerBackDistance = 40;         // from which on things may appear behind the player
  float minPlayerFrontDistance = 80;        // and in front of him
  float minTeleportDistance = 20;           // from his place, from which on a character may be put there

  int countCheckpointsOnTrack = 3;  // gates shown at once
  npc::UnitReleaseSettings* enemiesReleaseSettings = nullptr;
  npc::UnitReleaseSettings* vehiclesReleaseSettings = nullptr;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace story
