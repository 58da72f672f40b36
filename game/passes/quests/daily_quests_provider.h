#pragma once
// The day's quests of a pass: a set is made at each local midnight, kept over restarts, and its rewards are paid here.
// Both passes have one; their IQuestSeason and IQuestDrawing say where they differ.

#include <memory>
#include <vector>

#include "game/core/time/date_time.h"
#include "game/passes/quests/quest_bundle.h"
#include "game/passes/quests/quest_drawing.h"
#include "game/passes/quests/quest_news.h"
#include "game/passes/quests/quests_storage.h"
#include "game/state/storage/storage.h"

namespace core {
class SessionTimerProvider;
}
namespace map {
class TargetList;
}
namespace state {
class InventoryMachine;
struct InventoryData;
}  // namespace state

namespace passes {

class DailyQuestsProvider : public QuestSetNews {
 public:
  struct Links {
    state::AnyStorage& storage;  // of the record
    std::function<QuestsStorage&()> record;
    state::AnyStorage& inventoryStorage;
    state::InventoryMachine& inventory;
    core::SessionTimerProvider& timer;
    const QuestServiceData& data;
    const QuestsConfig& config;
  };
  DailyQuestsProvider(const Links& links, QuestMaker maker, std::unique_ptr<IQuestDrawing> drawing);
  virtual ~DailyQuestsProvider();
  void Initialize(IQuestSeason& season);
  void Dispose();

  // --- the set ---
  QuestBundle* GetBundle() const { return _bundle.get(); }  // null without a season
  std::vector<QuestPtr> GetTrackers() const;
  std::vector<QuestPtr> GetTrackersSortedByPriority() const;
  bool IsOfToday(const IQuestTracker& quest) const;  // whoever waited for an advert may hold an older one
  int GetQuestsTotalCount() const { return _bundle ? _bundle->GetTrackersCount() : 0; }
  int GetQuestsCompleteCount() const { return _bundle ? _bundle->GetFinishedTrackersCount() : 0; }
  int GetQuestsReceivedRewardCount() const { return _bundle ? _bundle->GetReceivedTrackersCount() : 0; }
  float GetProgress() const { return _bundle ? _bundle->GetProgress() : 0; }
  core::TimeSpan GetRemainingTime() const;  // until the next local midnight
  const QuestServiceData& GetData() const { return _links.data; }
  state::AnyStorage& GetStorage() const { return _links.storage; }

  // --- rewards. Each is paid once, however often it is asked for. ---
  void SetTrackerRewardReceived(IQuestTracker& quest);
  bool HasReadyRewards() const { return _bundle && !_bundle->GetTrackersWithReadyRewards().empty(); }
  bool IsQuestsRewardReceived() const { return _bundle && _bundle->rewardReceived; }
  bool CanClaimReward() const { return _bundle && !_bundle->rewardReceived && _bundle->AllRewardsReceived(); }
  void SetQuestsRewardReceived();

  // --- in the city ---
  bool StartTracking(const QuestContext& context);
  void StopTracking();
  // The one that the navigator leads to.
  IQuestTracker* GetActiveTracker() const { return _active.get(); }
  bool IsActive(const IQuestTracker* quest) const { return quest && _active.get() == quest; }
  bool CanBeActivated(const IQuestTracker& quest) const;
  bool ToggleTargetToTracker(IQuestTracker* quest);  // true: it leads there now
  void RecoverActiveTarget();
  void OnTargetChanged(const map::TargetList& before, const map::TargetList& now);

  // --- skips ---
  bool CanBeSkipped(const IQuestTracker& quest) const;
  bool HasQuestToSkip() const;
  std::pair<int, int> GetQuestSkipCounter() const;  // used, allowed
  void SkipQuest(IQuestTracker& quest);

  // --- for tests and the debug panel ---
  void CreateCheckupBundle(bool all);
  void RestoreAfterCheckup();
  void Expire();

 private:
  QuestsStorage& Record() const { return _links.record(); }
  bool IsCurrent() const;
  void OnTimerTick();
  void EndSeason();
  void Update(const std::function<void()>& change);
  void InitializeBundle();
  void ReplaceBundle();
  void RestoreBundle();
  void BundleExpired();
  void AddDayItems(const std::vector<QuestDayItem>& items);
  void SetQuestsReward(bool isNew);
  void SaveProgress();
  void OnItemComplete(IQuestTracker& quest);
  void SetActiveTracker(IQuestTracker* quest);
  bool TryActivateTracker(IQuestTracker* quest);
  void TryDeactivateTracker(IQuestTracker* quest);
  bool IsTracking() const { return _bundle && _bundle->IsTracking(); }

  const Links _links;
  const QuestMaker _maker;
  const std::unique_ptr<IQuestDrawing> _drawing;
  IQuestSeason* _season = nullptr;
  std::unique_ptr<QuestBundle> _bundle;
  QuestPtr _active;
  LevelInfo _levelInfo;
};

}  // namespace passes
