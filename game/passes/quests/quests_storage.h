#pragma once
// The battle pass's daily quests.

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/field_rule.h"
#include "game/core/time/saved_time.h"
#include "game/passes/quests/quest_persistent_item.h"

namespace passes {

struct QuestsStorage {
  int64_t startDate = 0;             // Unix seconds of the day of the quests below
  int64_t lastNotificationDate = 0;  // Unix seconds
  std::string activeQuestId;         // the one that is followed
  int level = 0;                     // of the pass when these quests were made
  int iteration = 0;                 // how many sets in a row were made for that level before
  int skipCount = 0;
  bool rewardReceived = false;  // the chest for all of them
  // Shared with the trackers, which fill them in.
  std::vector<std::shared_ptr<QuestPersistentItem>> items;

  template <class A>
  void Fields(A& a) {
    core::SavedTime(a, "startDate", startDate);
    core::SavedTime(a, "lastNotificationDate", lastNotificationDate);
    a("activeQuestId", activeQuestId);
    a("level", level, engine::Count);
    a("iteration", iteration, engine::Count);
    a("skipCount", skipCount, engine::UsedUp);
    a("items", items);
    a("rewardReceived", rewardReceived);
    core::MendNever(a, startDate, !items.empty());
  }
  const auto& GetItems() const { return items; }
  // The same object counts once; an equal one is another quest.
  void AddItem(std::shared_ptr<QuestPersistentItem> item) {
    if (std::find(items.begin(), items.end(), item) == items.end()) items.push_back(std::move(item));
  }
  void Clear() { items.clear(); }
  int64_t GetStartDate() const { return startDate; }
  void SetStartDate(int64_t date) { startDate = date; }
  int64_t GetLastNotificationDate() const { return lastNotificationDate; }
  void SetLastNotificationDate(int64_t date) { lastNotificationDate = date; }
  const std::string& GetActiveQuestId() const { return activeQuestId; }
  void SetActiveQuestId(std::string id) { activeQuestId = std::move(id); }
  int GetIteration() const { return iteration; }
  void IncrementIteration() { ++iteration; }
  int GetSkipCount() const { return skipCount; }
  void IncrementSkipCount() { ++skipCount; }
};

}  // namespace passes
