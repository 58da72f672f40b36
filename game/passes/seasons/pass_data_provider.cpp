#include "game/passes/seasons/pass_data_provider.h"

#include <algorithm>

#include "game/core/text/ln.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/core/time/session_timer_provider.h"
#include "game/passes/quests/daily_quests_provider.h"
#include "game/passes/quests/quest_rules.h"
#include "game/passes/seasons/pass_progress.h"
#include "game/shop/gifts/gift_day_item.h"
#include "game/shop/gifts/gifts_provider.h"
#include "game/state/counters/counters_handler.h"
#include "game/state/counters/counters_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade.h"

namespace passes {

using core::Strings;
using shop::GiftPickupItem;
using Self = PassDataProvider;

Self::PassDataProvider(const Links& links) : _links(links) {
  // The quest is being paid: its points reach the disk with the rest of its pay.
  _listening.Add(links.quests.OnItemRewardReceivedEvent, [this](IQuestTracker& quest) {
    state::Trade trade{&_links.storage};
    IncrementXp(quest.reward.xp);
  });
  _listening.Add(links.timer.OnSessionMinuteChangedEvent, [this](int) { OnMinute(); });
  _listening.Add(links.counters.OnTotalChangedEvent, [this](int) {
    if (HasActiveSeason()) OnCountersChangedEvent();
  });
}

void Self::OnMinute() {
  const bool isActive = HasActiveSeason();
  if (std::exchange(_wasActive, isActive) || isActive) OnTimeChangedEvent();
}

std::string Self::GetTitle(const SbpSeasonData& season) const {
  return Strings::GetBattlePassTitle(GetSeasonNum(season), season.title);
}
std::string Self::GetSeasonTimerText(const SbpSeasonData& season) const {
  return Strings::GetEndsInTime(GetRemainingTime(season));
}

// --- levels and points -------------------------------------------------------------------------------------------

int Self::GetCurrentLevelNum(const SbpSeasonData& season) const {
  const PassProgress* progress = FindProgress(season);
  return progress ? std::min(progress->level, season.LastLevel()) : 0;  // a season may have got shorter
}
int Self::GetNextLevelNum(const SbpSeasonData& season) const {
  return std::clamp(GetCurrentLevelNum(season) + 1, 0, std::max(0, season.LastLevel()));
}
int Self::GetNextLevelXpEarned(const SbpSeasonData& season) const {
  const PassProgress* progress = FindProgress(season);
  return progress ? progress->xp : 0;
}
int Self::GetNextLevelXpTotal(const SbpSeasonData& season) const {
  const int next = GetCurrentLevelNum(season) + 1;
  return next <= season.LastLevel() ? GetLevelXp(season, next) : 0;
}
bool Self::IsFinished(const SbpSeasonData& season) const {
  const PassProgress* progress = FindProgress(season);
  return progress && progress->level >= season.LastLevel();
}
std::string Self::GetNextLevelXpCounter(const SbpSeasonData& season) const {
  if (IsFinished(season)) return core::Ln::Get(core::WordIDs::bp_season_passed);
  return core::Strings::GetCounter(GetNextLevelXpEarned(season), GetNextLevelXpTotal(season));
}
float Self::GetCurrentLevelProgress(const SbpSeasonData& season) const {
  const int total = GetNextLevelXpTotal(season);
  return IsFinished(season) || total <= 0 ? 1 : float(GetNextLevelXpEarned(season)) / float(total);
}
float Self::GetLevelsProgress(const SbpSeasonData& season) const {
  const int steps = season.LastLevel();
  return steps > 0 ? std::clamp((float(GetCurrentLevelNum(season)) + 0.5f) / float(steps), 0.0f, 1.0f) : 1;
}

void Self::IncrementXp(int amount) {
  const SbpSeasonData* season = GetActiveSeason();
  if (!season) return;
  PassProgress& progress = StartProgress(*season);
  const int before = progress.level;
  progress.xp += amount;
  while (progress.level < season->LastLevel()) {
    const int needed = GetLevelXp(*season, progress.level + 1);
    if (progress.xp < needed) break;
    progress.xp -= needed;
    ++progress.level;
  }
  if (progress.level >= season->LastLevel()) progress.xp = 0;
  _links.storage.RequestFlush();
  OnXpChangedEvent({.IsUpgrade = progress.level != before,
                    .Level = progress.level,
                    .PreviousLevel = before,
                    .Delta = amount});
}

// --- rewards -----------------------------------------------------------------------------------------------------

const GiftPickupItem* Self::GetLevelRegularData(const SbpLevelData& level) const {
  return level.regularReward;
}
const GiftPickupItem* Self::GetLevelPremiumData(const SbpLevelData& level) const {
  return level.premiumReward;
}
const shop::GiftDayItem* Self::GetRewardGift(const GiftPickupItem& reward) const { return reward.gift; }

bool Self::IsRewardReceived(const GiftPickupItem& reward) const {
  return _links.inventory.HasPersistentItem(reward.item);
}
bool Self::IsRewardReady(int level) const {
  const SbpSeasonData* season = GetActiveSeason();
  return season && GetCurrentLevelNum(*season) >= level;
}

// False as soon as one of them says so.
template <class Visit>
bool Self::VisitRewards(const SbpSeasonData& season, int lastLevel, Visit visit) const {
  for (int i = 0; i <= std::min(lastLevel, season.LastLevel()); ++i) {
    const SbpLevelData& level = season.Level(i);
    for (const GiftPickupItem* reward : {GetLevelRegularData(level), GetLevelPremiumData(level)}) {
      if (reward && !visit(*reward)) return false;
    }
  }
  return true;
}

std::vector<const GiftPickupItem*> Self::GetActiveRewards(const SbpSeasonData& season) const {
  std::vector<const GiftPickupItem*> ready;
  VisitRewards(season, GetCurrentLevelNum(season), [&](const GiftPickupItem& reward) {
    if (!IsRewardReceived(reward)) ready.push_back(&reward);
    return true;
  });
  return ready;
}

bool Self::IsSeasonComplete(const SbpSeasonData& season) const {
  return VisitRewards(season, season.LastLevel(),
                      [this](const GiftPickupItem& reward) { return IsRewardReceived(reward); });
}

bool Self::TryReceiveReward(const SbpSeasonData& season, int level, const GiftPickupItem* reward,
                            bool silent) {
  if (!reward || IsRewardReceived(*reward)) return false;
  if (!IsRewardReady(level)) {
    if (!silent) OnRewardClickedEvent(level, season.Level(level), *reward);
    return false;
  }
  {
    state::Trade trade{_links.save.InventoryStorage};
    Grant(*reward);
    _links.save.SilentSave();
  }
  OnRewardReceivedEvent(level, season.Level(level), *reward);
  if (IsSeasonComplete(season)) OnSeasonCompleteEvent(season);
  return true;
}

void Self::Grant(const GiftPickupItem& reward) { _links.gifts.ApplyPickupGift(reward, 1); }

// --- what calls him ----------------------------------------------------------------------------------------------

bool Self::HasQuestsAlert() const {
  return HasActiveSeason() && (_links.counters.GetCount(state::CountersHandler::DailyQuestsCounter) > 0 ||
                               _links.quests.HasReadyRewards());
}
void Self::ClearQuestsAlert() { _links.counters.WatchCounter(state::CountersHandler::DailyQuestsCounter); }
void Self::ClickQuestCard(const IQuestTracker& quest) {
  const QuestProgress& progress = quest.GetProgress();
  OnQuestClickedEvent({.RuleName = quest.GetRuleId(),
                       .CanBeActivated = _links.quests.CanBeActivated(quest),
                       .CanBeFlipped = quest.HasDescription(),
                       .IsFinished = quest.IsFinished(),
                       .TargetCount = progress.GetTargetCount(),
                       .PlayerCount = progress.GetPlayerCount(),
                       .Reward = quest.GetRewardXp()});
}
void Self::ClickNavigateToTop() { _links.events.FireButtonClick("bp_nav_top_reward"); }

// --- for the quests of the day -----------------------------------------------------------------------------------

int Self::GetCurrentLevelNum() const {
  const SbpSeasonData* season = GetActiveSeason();
  return season ? GetCurrentLevelNum(*season) : 0;
}
int Self::GetNextLevelNum() const {
  const SbpSeasonData* season = GetActiveSeason();
  return season ? GetNextLevelNum(*season) : 0;
}
LevelInfo Self::GetQuestsInfo(int level) const {
  const SbpSeasonData* season = GetActiveSeason();
  if (!season) return {.Level = level};
  level = std::clamp(level, 0, season->LastLevel());
  return {.Level = level, .LevelXp = GetLevelXp(*season, level)};
}
int Self::GetActiveRewardsCount() const {
  const SbpSeasonData* season = GetActiveSeason();
  return season ? int(GetActiveRewards(*season).size()) : 0;
}

}  // namespace passes
