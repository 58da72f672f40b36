/*
 * Holds the police rules as plain numbers and names, without pointers to assets, so that an
 * archive can carry them. A config has one list of rules, whose entries name the units to send,
 * and one list of scores.
 */
#pragma once

#include <string>
#include <vector>

#include "game/core/base/forward.h"

namespace wanted {

// For a vehicle both lists must name at least one known unit, or the provider drops the entry.
struct WantedRemoteResource {
  std::vector<std::string> units, secondaryUnits;  // names of the units' assets
  int count = 0;
  void Fields(engine::Archive& a);
};
// Create and the provider fill rules by position, so a member added or moved here must be followed
// in both.
struct WantedRemoteRule {
  float expireTime = 0;
  int score = 0, totalScore = 0;
  float vanishDistance = 0, vanishTime = 0;
  float pursuitRadius = 0;
  float arrestDistance = 0, arrestTime = 0;
  float dynamicRespawnTime = 0;
  int vanishMinReward = 0, vanishMaxReward = 0;
  std::vector<WantedRemoteResource> npcList, vehiclesList;
  void Fields(engine::Archive& a);
};
// The unitType is a core::UnitType cast to int.
struct WantedRemoteScore {
  int unitType = 0;
  int score = 0;
  void Fields(engine::Archive& a);
};

// The rules of the police as the game uses them, copied from WantedSettings, which explains them.
struct WantedRemoteConfig {
  int wantedForceKillsCount = 0;
  float wantedChance = 0;
  float vanishStartDelayTime = 0, arrestStartDelayTime = 0;
  float minStartingRunSpeed = 0, maxStartingRunSpeed = 0;
  float minStandardRunSpeed = 0, maxStandardRunSpeed = 0;
  float minDecreasingRunSpeedDistance = 0, maxDecreasingRunSpeedDistance = 0;
  std::vector<WantedRemoteRule> rules;
  std::vector<WantedRemoteScore> scores;
  static WantedRemoteConfig Create(const WantedSettings& settings);
  void Fields(engine::Archive& a);
};

}  // namespace wanted
