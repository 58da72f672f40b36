#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace passes {

// Not built yet: seasons and levels of the starter pass.
class SbpServiceData : public engine::Asset {
 public:
  int unlocksAtProfileLevel = 10;
  void Fields(engine::Archive& a) override;
};
// Not built yet: the quests' rules and cards. The lists are the targets that a quest may have.
class SbpDqServiceData : public engine::Asset {
 public:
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
  // seconds of game time; wait between the quest controller's start and the start of tracking
  float readyDelay = 1.5f;
  void Fields(engine::Archive& a) override;
};
class EventActionServiceData : public engine::Asset {
 public:
  core::TemplateReference attractorPrefabRef;
  void Fields(engine::Archive& a) override;
};
// Not built yet: the seasonal pass and its quests, which nothing opens.
class BpServiceData : public engine::Asset {
 public:
  void Fields(engine::Archive& a) override;
};
class DailyQuestsServiceData : public engine::Asset {
 public:
  void Fields(engine::Archive& a) override;
};

}  // namespace passes
