#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace shop {
class GiftDayItem;
}

namespace passes {

class BaseQuestRule;
class SbpSeasonData;

struct QuestDayItem {
  BaseQuestRule* rule = nullptr;
  int targetCount = 1;
  void Fields(engine::Archive& a);
};
class QuestList : public engine::Asset {
 public:
  std::vector<QuestDayItem> items;
  void Fields(engine::Archive& a) override;
};

// Points for his blows at people.
struct SbpPlayerActionsData {
  int UpperBodyHitXp = 0, LowerBodyHitXp = 0, HeadHitXp = 0, VehicleHitNpcXp = 0;
  void Fields(engine::Archive& a);
};
// The starter pass.
class SbpServiceData : public engine::Asset {
 public:
  SbpSeasonData* season = nullptr;
  int unlocksAtProfileLevel = 10;
  SbpPlayerActionsData playerActionsData;
  // Bundles of levels that he can buy.
  shop::ProductItemData* purchaseLevelsAll = nullptr;
  std::vector<shop::ProductItemData*> purchaseLevelsSeparate;
  void Fields(engine::Archive& a) override;
};
// What both passes' daily quests are made of. The lists are the targets that a kind of quest may have.
class QuestServiceData : public engine::Asset {
 public:
  std::vector<BaseQuestRule*> allRules;
  int maxMissionsCount = 1;                                 // target count of mission quests
  int maxLootBoxesCount = 1;                                // target count of loot-box quests
  int maxMemesCount = 1;                                    // target count of meme-card quests
  std::vector<int> variationsCash = {100, 150, 200};        // target counts: money earned
  std::vector<int> variationsSpendCash = {500, 750, 1000};  // money spent
  std::vector<int> variationsKillsCount = {3, 4, 5};        // kills
  std::vector<int> variationsDestroyCount = {3, 5, 8};      // objects destroyed
  std::vector<int> variationsWantedCount = {1, 2, 3};       // wanted levels reached or escaped
  std::vector<int> variationsStunt = {1000, 1500, 2000};    // stunt score
  std::vector<int> variationsPlayTime = {5, 10, 15};        // minutes of play
  std::vector<int> variationsDistance = {500, 1000, 1500};  // whole metres travelled
  std::vector<int> variationsOrders = {2, 3, 4};            // job orders
  std::vector<int> variationsGetState = {1, 3, 5};          // arrests or deaths
  std::vector<int> variationsStuntCount = {3, 4, 5};        // stunts
  std::vector<int> variationsPumpkinCount = {20, 20, 20};   // units given a first pumpkin
  std::vector<QuestList*> schedule;                         // fixed quests of a pass level's first set
  QuestList* checkup = nullptr;                             // a set that shows every kind
  shop::GiftDayItem* chest = nullptr;                       // when all of a day's rewards are taken
  float readyDelay = 1.5f;  // seconds of game time before the quests are tracked
  void Fields(engine::Archive& a) override;
};

struct QuestWeight {
  BaseQuestRule* rule = nullptr;
  int weight = 0;  // among the others of its difficulty
  void Fields(engine::Archive& a);
};
struct QuestDifficultyData {
  core::QuestDifficulty difficulty = core::QuestDifficulty::Easy;
  int count = 0;  // a day
  int moneyReward = 0, tokenReward = 0, xp = 0;
  std::vector<QuestWeight> questWeightMap;
  void Fields(engine::Archive& a);
};
class SbpDqServiceData : public QuestServiceData {
 public:
  std::vector<QuestDifficultyData> questDifficultyMap;  // each difficulty once, in the order of the draw
  // That whose pool has the rule; null when none has it.
  const QuestDifficultyData* GetDifficultyData(const BaseQuestRule& rule) const;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class EventActionServiceData : public engine::Asset {
 public:
  core::TemplateReference attractorPrefabRef;
  void Fields(engine::Archive& a) override;
};
// The pass of the calendar's seasons, which the game doesn't open.
class BpServiceData : public engine::Asset {
 public:
  std::vector<SbpSeasonData*> seasons;
  void Fields(engine::Archive& a) override;
};
class DailyQuestsServiceData : public QuestServiceData {
 public:
  std::vector<BaseQuestRule*> anyTimeRules;  // tried first, the last one before the others
  void Fields(engine::Archive& a) override;
};

}  // namespace passes
