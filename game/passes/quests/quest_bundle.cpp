#include "game/passes/quests/quest_bundle.h"

#include <algorithm>

namespace passes {
namespace {

int PriorityOf(const QuestPtr& quest) {
  if (quest->GetRuleId() == QuestBundle::QuestBundleMasterId) return -999;
  if (quest->GetRuleId() == QuestBundle::QuestEventActionId) return -998;
  if (quest->IsRewardReceived()) return quest->order + 100;
  return quest->IsFinished() ? -quest->order : quest->order;
}

bool IsReady(const QuestPtr& quest) { return quest->IsFinished() && !quest->IsRewardReceived(); }
bool IsFinished(const QuestPtr& quest) { return quest->IsFinished(); }
bool IsReceived(const QuestPtr& quest) { return quest->IsRewardReceived(); }

}  // namespace

void QuestBundle::AddTracker(QuestPtr tracker) {
  if (std::ranges::count(_trackers, tracker) > 0) return;
  ++_counter[tracker->GetDifficulty()];
  _trackers.push_back(std::move(tracker));
}

int QuestBundle::GetFinishedTrackersCount() const {
  return int(std::ranges::count_if(_trackers, IsFinished));
}
int QuestBundle::GetReceivedTrackersCount() const {
  return int(std::ranges::count_if(_trackers, IsReceived));
}
int QuestBundle::GetTrackersDifficultyCount(core::QuestDifficulty difficulty) const {
  auto found = _counter.find(difficulty);
  return found == _counter.end() ? 0 : found->second;
}

std::vector<QuestPtr> QuestBundle::GetTrackersSortedByPriority() const {
  std::vector<QuestPtr> sorted = _trackers;
  std::ranges::stable_sort(sorted, {}, PriorityOf);
  return sorted;
}

std::vector<QuestPtr> QuestBundle::GetTrackersWithReadyRewards() const {
  std::vector<QuestPtr> ready;
  std::ranges::copy_if(_trackers, std::back_inserter(ready), IsReady);
  return ready;
}

bool QuestBundle::AllRewardsReceived() const { return std::ranges::all_of(_trackers, IsReceived); }

std::pair<bool, std::vector<QuestPtr>> QuestBundle::GetIncompleteQuestTrackers() const {
  std::vector<QuestPtr> begun;
  std::ranges::copy_if(_trackers, std::back_inserter(begun), [](const QuestPtr& quest) {
    return !quest->IsFinished() && quest->GetProgress().GetPercent() >= QuestProgressMinIncomplete;
  });
  return {GetFinishedTrackersCount() > 2, std::move(begun)};
}

float QuestBundle::GetProgress() const {
  return _trackers.empty() ? 0 : float(GetFinishedTrackersCount()) / float(_trackers.size());
}

void QuestBundle::CountMaster() {
  auto found = std::ranges::find(_trackers, QuestBundleMasterId, &IQuestTracker::GetRuleId);
  if (found == _trackers.end() || (*found)->IsFinished()) return;
  const QuestPtr master = *found;
  const int done = GetFinishedTrackersCount();
  const bool isAll = done == GetTrackersCount() - 1;  // fewer than it asks for, when a kind is no longer made
  const int count = isAll ? master->GetProgress().GetTargetCount() : done;
  if (count > master->GetProgress().GetPlayerCount()) master->CountTo(count);
}

void QuestBundle::StartTracking(const QuestContext& context) {
  if (std::exchange(_isTracking, true)) return;
  // One may be done as soon as it begins, and whoever hears of it asks all others.
  for (const QuestPtr& quest : _trackers) quest->SetContext(&context);
  for (const QuestPtr& quest : GetTrackersSortedByPriority()) {
    _listening.Add(quest->OnCompleteEvent, this, &QuestBundle::OnItemComplete);
    _listening.Add(quest->OnChangedEvent,
                   [this](IQuestTracker& quest, bool tells) { OnItemChangedEvent(quest, tells); });
    quest->StartTracking();
  }
  CheckComplete();
}

void QuestBundle::StopTracking() {
  if (!std::exchange(_isTracking, false)) return;
  for (const QuestPtr& quest : GetTrackersSortedByPriority()) {
    quest->StopTracking();
    quest->SetContext(nullptr);
  }
  _listening.Clear();
  _isComplete = false;
}

void QuestBundle::OnItemComplete(IQuestTracker& tracker) {
  if (!tracker.IsRewardReceived()) OnItemCompleteEvent(tracker);
  CheckComplete();
}

void QuestBundle::CheckComplete() {
  if (!std::ranges::all_of(_trackers, IsFinished)) return;
  _isComplete = true;
  OnBundleCompleteEvent();
}

}  // namespace passes
