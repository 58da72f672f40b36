/*
 * Reports what the player does in a pass: its screens, levels, rewards and daily quests. The
 * factory at the end hands out one listener object per call, bound to one pass. AddListeners
 * subscribes to that pass's signals in four groups, and nearly all of the handlers end in Log,
 * which puts the state of the active season in front of the event's own values. Whether the pass
 * is the starter one is read once at construction and decides which extra signals are followed and
 * which parameters are added. A set of quest ids, emptied when a new bundle arrives, keeps
 * repeated quest updates quiet.
 */
#include "game/services/reports/pass_reports.h"

#include <fmt/core.h>

#include <set>

#include "game/passes/pass_provider.h"
#include "game/passes/quest_screens/quest_notifications.h"
#include "game/passes/quests/quest_rules.h"
#include "game/services/reports/economy_reports.h"
#include "game/shop/gifts/gift_day_item.h"
#include "game/state/events/event_machine.h"

namespace services {
namespace {

using namespace passes;

class PassReports final : public EventFamily {
 public:
  // The inventory and the pass are held by reference, so both must outlive this object. The
  // starter flag is const and will not follow a later change in the pass.
  PassReports(AnalyticsProvider& provider, const state::InventoryMachine& inventory, PassProvider& pass)
      : EventFamily(provider), _inventory(inventory), _pass(pass), _isStarter(pass.AsStarterPass()) {}

  void AddListeners() override {
    FollowWindow();
    FollowLevels();
    FollowBundle();
    FollowQuests();
  }

 private:
  // After the pass's own values; without a season there are none.
  void Log(const char* name, std::vector<Param> more = {}) {
    // The list is built afresh for each event, so level, xp and discount are those at the moment
    // of logging, not of subscribing.
    std::vector<Param> params;
    const PassDataProvider& data = _pass.GetDataProvider();
    // With an active season "bp_season_complete" carries six parameters; with none it still goes
    // out, carrying no parameters.
    if (const SbpSeasonData* season = data.GetActiveSeason()) {
      params = {{"season", season->id},
                {"bp_level", data.GetCurrentLevelNum(*season)},
                {"current_xp", data.GetNextLevelXpEarned(*season)},
                {"required_xp", data.GetNextLevelXpTotal(*season)},
                {"has_discount", int(data.HasDiscount())},
                {"is_bp_unlocked", 1}};  // everybody gets both rewards of a level
    }
    // The event's own values come after the season's, in the order the caller gave them.
    params.insert(params.end(), more.begin(), more.end());
    _provider.LogEvent(name, std::move(params));
  }

  void FollowWindow() {
    // One handler body serves five signals; the event name is the sole difference. The screen
    // parameter is the name of the tab enum value, so renaming a tab changes what is reported.
    auto tell = [this](const char* name) {
      return [this, name](const PassScreenEvent& event) {
        Log(name, {{"placement", event.Placement}, {"screen", std::string(engine::NameOf(event.Tab))}});
      };
    };
    Listen(_pass.OnScreenCreatedEvent, tell("bp_screen_opened"));
    Listen(_pass.OnScreenDisposedEvent, tell("bp_screen_closed"));
    Listen(_pass.OnSubScreenCreatedEvent, tell("bp_subscreen_opened"));
    Listen(_pass.OnSubScreenDisposedEvent, tell("bp_subscreen_closed"));
    Listen(_pass.OnScreenChangedEvent, tell("bp_screen_changed"));
    if (!_isStarter) return;  // both passes have these in common
    // Only the starter pass's object listens here, which keeps one popup from being told twice.
    // These events bypass Log and so carry no season values.
    Listen(_pass.GetEventMachine().OnNotificationShowed, [this](BaseNotificationPresenter* message) {
      _provider.LogEvent("popup_show",
                         {{"placement", message->GetPlacement()},
                          {"type", std::string(engine::NameOf(message->GetNotificationType()))}});
    });
  }

  void FollowLevels() {
    PassDataProvider& data = _pass.GetDataProvider();
    Listen(data.OnXpChangedEvent, [this](const PassXpEvent& event) {
      // Plain xp gains also raise this signal and are ignored; only a change that lifts the level
      // is told.
      if (event.IsUpgrade)
        Log("bp_level_upgraded",
            {{"is_purchase", int(event.IsPurchase)}, {"bp_prev_level", event.PreviousLevel}});
    });
    Listen(data.OnLevelUpgradedContinueClickedEvent, [this](const PassXpEvent& event) {
      Log("bp_level_upgraded_tap",
          {{"bp_prev_level", event.PreviousLevel}, {"is_purchase", int(event.IsPurchase)}});
    });
    // Builds the handlers for reward signals. isNamed decides whether the gift's name is added as
    // the title.
    auto reward = [this](const char* name, bool isNamed) {
      return [this, name, isNamed](int level, const SbpLevelData& of, const shop::GiftPickupItem& item) {
        // Premium is decided by address, not by content: the signal must pass the very object that
        // premiumReward points to. A copy with equal fields would be told as 0.
        std::vector<Param> params{{"rw_level", level}, {"is_rw_premium", int(&item == of.premiumReward)}};
        // A reward item without a gift still gets the title parameter, with empty text.
        if (isNamed) params.emplace_back("title", item.gift ? item.gift->Name() : "");
        Log(name, std::move(params));
      };
    };
    // The starter pass sends these three without a title; the other pass sends them with one.
    Listen(data.OnRewardClickedEvent, reward("bp_reward_clicked", !_isStarter));
    Listen(data.OnRewardReceivedEvent, reward("bp_reward_received", !_isStarter));
    Listen(data.OnCollectClickedEvent, reward("bp_reward_collect_tap", !_isStarter));
    Listen(data.OnSeasonCompleteEvent, [this](const SbpSeasonData&) { Log("bp_season_complete"); });
    if (!_isStarter) return;
    // The lambda takes its own copy of reward, because the local one is gone when the button is
    // clicked. Here the title is asked for although this is the starter pass. Both pointers are
    // dereferenced, so the sender must supply a level and an item.
    Listen(_pass.GetEventMachine().OnBpClaimAllButtonClicked,
           [reward](int level, const SbpLevelData* of, const shop::GiftPickupItem* item) {
             reward("bp_reward_all_received", true)(level, *of, *item);
           });
  }

  // Progress travels as text with one decimal, so 33.333 becomes "33.3".
  static std::string Share(float done) { return fmt::format("{:.1f}", done); }
  // The rule's id becomes the title and the quest's own id the subtitle, so quests made from one
  // rule share a title.
  static std::vector<Param> Quest(const IQuestTracker& quest) {
    return {{"title", quest.GetRuleId()}, {"subtitle", quest.GetId()}};
  }

  void FollowBundle() {
    DailyQuestsProvider& quests = _pass.GetQuests();
    // A bundle announced with isNew false is passed over, so its quests are not told as available
    // again and the ids already told stay in the set.
    Listen(quests.OnBundleCreatedEvent, [this, &quests](bool isNew) {
      if (!isNew) return;
      _told.clear();
      Log("bp_daily_quests_bundle_created", {{"count", quests.GetQuestsTotalCount()}});
      // One event per quest follows the bundle's own: a new bundle of three quests sends four
      // events.
      for (const auto& quest : quests.GetTrackers()) Log("bp_daily_quests_task_available", Quest(*quest));
    });
    Listen(quests.OnBundleCompleteEvent, [this, &quests] {
      Log("bp_daily_quests_bundle_complete", {{"count", quests.GetQuestsTotalCount()}});
    });
    Listen(quests.OnBundleExpiredEvent, [this, &quests] {
      Log("bp_daily_quests_bundle_expired", {{"progress", Share(quests.GetProgress())}});
    });
  }

  void FollowQuests() {
    DailyQuestsProvider& quests = _pass.GetQuests();
    // Progress is added just for failed quests, since tell is given true for that signal alone.
    // Difficulty is added for the starter pass.
    auto tell = [this](const char* name, bool isUnfinished = false) {
      return [this, name, isUnfinished](IQuestTracker& quest) {
        std::vector<Param> params = Quest(quest);
        if (isUnfinished) params.emplace_back("progress", Share(quest.GetProgress().GetPercent()));
        if (_isStarter) params.emplace_back("difficulty", std::string(engine::NameOf(quest.GetDifficulty())));
        Log(name, std::move(params));
      };
    };
    Listen(quests.OnItemCompleteEvent, tell("bp_daily_quests_task_complete"));
    Listen(quests.OnItemSkippedEvent, tell("bp_daily_quests_task_skipped"));
    Listen(quests.OnItemFailedEvent, tell("bp_daily_quests_task_failed", true));
    // The signal hands over a quest as the others do, so this event also carries one quest's title
    // and subtitle.
    if (_isStarter) Listen(quests.OnAllItemsCompletedEvent, tell("bp_daily_quests_all_received"));
    Listen(_pass.GetDataProvider().OnQuestClickedEvent, [this](const PassQuestEvent& quest) {
      Log("bp_quest_clicked", {{"title", quest.RuleName},
                               {"reward", quest.Reward},
                               {"target_count", quest.TargetCount},
                               {"player_count", quest.PlayerCount},
                               {"is_finished", int(quest.IsFinished)},
                               {"has_interaction", int(quest.CanBeActivated || quest.CanBeFlipped)}});
    });
    // Each quest once a day.
    Listen(quests.OnItemChangedEvent, [this](IQuestTracker& quest, bool) {
      // insert reports true the first time an id is seen. A second change of the same quest sends
      // nothing until a new bundle clears the set.
      if (_told.insert(quest.GetId()).second) Log("bp_daily_quests_task_updated", Quest(quest));
    });
    Listen(quests.OnItemRewardReceivedEvent, [this](IQuestTracker& quest) {
      Log("bp_daily_quests_task_reward_received", Quest(quest));
      // The reward event goes out for any quest, but a money transaction follows only when the
      // amount is above zero, so quests that pay no money leave no empty entry in the economy
      // reports.
      if (quest.GetRewardMoney() > 0)
        LogTransaction(_provider, _inventory, "money_daily_quest_rewarded", quest.GetRewardMoney(),
                       Currency::Soft);
    });
  }

  const state::InventoryMachine& _inventory;
  PassProvider& _pass;
  const bool _isStarter;
  // Ids of the quests whose update was told since the last new bundle.
  std::set<std::string> _told;
};

}  // namespace

// Returns the base type because the class itself is visible only inside this file.
std::unique_ptr<EventFamily> MakePassReports(AnalyticsProvider& provider,
                                             const state::InventoryMachine& inventory, PassProvider& pass) {
  return std::make_unique<PassReports>(provider, inventory, pass);
}

}  // namespace services
