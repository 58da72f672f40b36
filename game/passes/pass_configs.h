#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "game/core/base/forward.h"

namespace passes {

// What quests of a difficulty ask for and pay, in place of what the game knows.
struct QuestDifficultySetting {
  int difficulty = 0, count = 0, xp = 0, money = 0;
  void Fields(engine::Archive& a);
};
struct BattlePassRemoteLevel {
  int level = 0, xp = 0;  // below 1: as the season has it
  int levelsGain = 0, questsCount = 0;
  void Fields(engine::Archive& a);
};
struct BattlePassRemoteSeason {
  std::string id = "halloween_2025";
  int season = 3;                     // its number, as players read it
  int64_t startedAt = 1'760'939'520;  // Unix seconds
  int durationDays = 45;
  std::vector<QuestDifficultySetting> questDifficultySettings;
  std::vector<BattlePassRemoteLevel> levelsOverrides;
  void Fields(engine::Archive& a);
};
struct BattlePassRemoteConfig {
  bool offerInMenu = false;
  int offerAfterSession = 9;
  int startAfterSession = 2;
  std::vector<BattlePassRemoteSeason> seasons = {BattlePassRemoteSeason()};
  void Fields(engine::Archive& a);
};
struct QuestsConfig {
  std::vector<std::string> blackList = {"loot", "memes", "event_action"};  // rules that are never drawn
  bool autoReward = false;
  bool variation = false;  // draws among a rule's targets
  int skipLimit = 3;       // a day
  int activityStartSession = 0;
  void Fields(engine::Archive& a);
};
struct SbpRemoteConfig {
  int sbpDuration = 25;  // days
  void Fields(engine::Archive& a);
};

}  // namespace passes
