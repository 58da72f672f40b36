#pragma once
// The running season of a pass: how far he is in it, what he can take and what he has taken. Levels count from 0, points
// towards the next one. Both passes are one of these; they differ in when a season runs.

#include <vector>

#include "game/core/screens/subscriptions.h"
#include "game/core/time/date_time.h"
#include "game/passes/quests/quest_drawing.h"
#include "game/passes/seasons/pass_season.h"

namespace core {
class SessionTimerProvider;
}
namespace shop {
class GiftDayItem;
}
namespace state {
class AnyStorage;
}

namespace passes {

class DailyQuestsProvider;
struct PassProgress;

struct PassXpEvent {
  bool IsUpgrade = false;   // the level changed
  bool IsPurchase = false;  // ... for money
  int Level = 0, PreviousLevel = 0;
  int Delta = 0;  // points added
};

// A quest's card that he has pressed.
struct PassQuestEvent {
  std::string RuleName;
  bool CanBeActivated = false, CanBeFlipped = false, IsFinished = false;
  int TargetCount = 0, PlayerCount = 0;
  int Reward = 0;  // points
};

class PassDataProvider : public engine::Tracked, public IQuestSeason {
 public:
  struct Links {
    state::AnyStorage& storage;  // of the progress
    state::SaveMachine& save;
    state::EventMachine& events;
    state::InventoryMachine& inventory;
    shop::GiftsProvider& gifts;
    core::SessionTimerProvider& timer;
    state::CountersProvider& counters;
    core::RegistrationProvider& registration;
    DailyQuestsProvider& quests;
  };
  explicit PassDataProvider(const Links& links);
  virtual void Dispose() { _listening.Clear(); }

  using RewardEvent = engine::Event<int, const SbpLevelData&, const shop::GiftPickupItem&>;
  engine::Event<const PassXpEvent&> OnXpChangedEvent;
  engine::Event<> OnTimeChangedEvent;  // each minute of a season, and once after it
  engine::Event<> OnCountersChangedEvent, OnQuestCompletedEvent;
  engine::Event<int> OnQuestClaimEvent;                     // in the window; with its points
  RewardEvent OnRewardReceivedEvent, OnRewardClickedEvent;  // the second: it is not ready yet
  RewardEvent OnCollectClickedEvent;                        // he has seen what he got
  engine::Event<const SbpSeasonData&> OnSeasonCompleteEvent;
  engine::Event<const PassXpEvent&> OnLevelUpgradedContinueClickedEvent;
  engine::Event<const PassQuestEvent&> OnQuestClickedEvent;

  // --- the season ---
  virtual const SbpSeasonData* GetActiveSeason() const = 0;  // null: none runs
  virtual core::TimeSpan GetRemainingTime(const SbpSeasonData& season) const = 0;
  virtual int GetSeasonNum(const SbpSeasonData&) const { return 1; }
  std::string GetTitle(const SbpSeasonData& season) const;
  std::string GetSeasonTimerText(const SbpSeasonData& season) const;

  // --- levels and points ---
  int GetCurrentLevelNum(const SbpSeasonData& season) const;
  int GetNextLevelNum(const SbpSeasonData& season) const;  // at most the last
  int GetNextLevelXpEarned(const SbpSeasonData& season) const;
  int GetNextLevelXpTotal(const SbpSeasonData& season) const;
  std::string GetNextLevelXpCounter(const SbpSeasonData& season) const;  // "60/115"
  float GetCurrentLevelProgress(const SbpSeasonData& season) const;      // 0 to 1
  float GetLevelsProgress(const SbpSeasonData& season) const;            // of the whole road
  bool IsFinished(const SbpSeasonData& season) const;                    // the last level
  virtual int GetLevelXp(const SbpSeasonData& season, int level) const {
    return season.Level(level).requiredXp;
  }
  // Nothing without a season. The record is written within a second, or with the trade that runs.
  void IncrementXp(int amount);

  // --- rewards ---
  // What waits for him there; null: nothing.
  virtual const shop::GiftPickupItem* GetLevelRegularData(const SbpLevelData& level) const;
  virtual const shop::GiftPickupItem* GetLevelPremiumData(const SbpLevelData& level) const;
  virtual const shop::GiftDayItem* GetRewardGift(const shop::GiftPickupItem& reward) const;  // as shown
  bool IsRewardReceived(const shop::GiftPickupItem& reward) const;
  bool IsRewardReady(int level) const;
  std::vector<const shop::GiftPickupItem*> GetActiveRewards(const SbpSeasonData& season) const;
  bool IsSeasonComplete(const SbpSeasonData& season) const;
  // False for what he has, or can't have yet; that is told, unless `silent`.
  bool TryReceiveReward(const SbpSeasonData& season, int level, const shop::GiftPickupItem* reward,
                        bool silent = false);

  // --- what calls him ---
  bool HasRewardsAlert() const { return GetActiveRewardsCount() > 0; }
  bool HasQuestsAlert() const;
  void ClearQuestsAlert();
  void ClickNavigateToTop();
  void ClickQuestCard(const IQuestTracker& quest);

  virtual bool HasDiscount() const { return false; }  // on levels that he can buy
  virtual bool MayOffer() const { return true; }      // open its window by itself
  virtual void NoteOffer() = 0;

  // --- for the quests of the day ---
  bool HasActiveSeason() const override { return GetActiveSeason(); }
  int GetCurrentLevelNum() const override;
  int GetNextLevelNum() const override;
  LevelInfo GetQuestsInfo(int level) const override;
  int GetActiveRewardsCount() const override;
  void InvokeQuestCompleted() override { OnQuestCompletedEvent(); }

 protected:
  virtual PassProgress* FindProgress(const SbpSeasonData& season) const = 0;  // null: none yet
  virtual PassProgress& StartProgress(const SbpSeasonData& season) = 0;       // the same, or a new one
  virtual void Grant(const shop::GiftPickupItem& reward);
  const Links& Services() const { return _links; }
  core::Subscriptions& Listening() { return _listening; }

 private:
  template <class Visit>
  bool VisitRewards(const SbpSeasonData& season, int lastLevel, Visit visit) const;
  void OnMinute();

  const Links _links;
  core::Subscriptions _listening;
  bool _wasActive = false;
};

}  // namespace passes
