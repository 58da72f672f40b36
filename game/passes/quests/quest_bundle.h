#pragma once
// The day's set of quests.

#include <map>
#include <vector>

#include "game/core/screens/subscriptions.h"
#include "game/passes/quests/i_quest_tracker.h"

namespace passes {

class QuestBundle : public engine::Tracked {
 public:
  static constexpr const char* QuestBundleMasterId = "bundle_master";
  static constexpr const char* QuestEventActionId = "event_action";
  static constexpr float QuestProgressMinIncomplete = 0.2f;

  engine::Event<IQuestTracker&, bool> OnItemChangedEvent;
  engine::Event<IQuestTracker&> OnItemCompleteEvent;
  engine::Event<> OnBundleCompleteEvent;

  void AddTracker(QuestPtr tracker);  // each once
  const std::vector<QuestPtr>& GetTrackers() const { return _trackers; }
  int GetTrackersCount() const { return int(_trackers.size()); }
  int GetFinishedTrackersCount() const;
  int GetReceivedTrackersCount() const;
  int GetTrackersDifficultyCount(core::QuestDifficulty difficulty) const;
  // The master quest, the collector's, those to claim, the open ones, those that are done with.
  std::vector<QuestPtr> GetTrackersSortedByPriority() const;
  std::vector<QuestPtr> GetTrackersWithReadyRewards() const;
  bool AllRewardsReceived() const;
  // More than two are finished; and those that were well begun.
  std::pair<bool, std::vector<QuestPtr>> GetIncompleteQuestTrackers() const;
  float GetProgress() const;  // share of the finished ones
  void CountMaster();         // the quest to do all the others, wherever he has done them

  void StartTracking(const QuestContext& context);
  void StopTracking();
  bool IsTracking() const { return _isTracking; }
  bool IsComplete() const { return _isComplete; }
  bool rewardReceived = false;  // the chest for all of them

 private:
  void OnItemComplete(IQuestTracker& tracker);
  void CheckComplete();

  std::vector<QuestPtr> _trackers;
  std::map<core::QuestDifficulty, int> _counter;
  core::Subscriptions _listening;
  bool _isComplete = false, _isTracking = false;
};

}  // namespace passes
