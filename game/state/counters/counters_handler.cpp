/*
 * Links events of the gameplay scene to the counters. Showing the daily quests, taking a reward or
 * skipping a quest sets their counter back to 0, while a completed mission can raise a counter of
 * the shop. Init has to run before AddListeners, which uses the pointers that it stores.
 */
#include "game/state/counters/counters_handler.h"

#include "game/core/start/provider_container.h"
#include "game/passes/quests/tracking/daily_quests_controller.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/counters/counters_provider.h"
#include "game/state/events/event_machine.h"
#include "game/story/missions/i_mission.h"
#include "game/story/missions/missions_handler.h"

namespace state {

const std::unordered_map<std::string, std::string>& CountersHandler::MissionCounters() {
  // The counter's id begins with "Shop", so it also goes into sums made by ShopPrefixCounter.
  static const std::unordered_map<std::string, std::string> counters = {
      {"m5", "Shop.WeaponsCategory.WeaponsPistols"}};
  return counters;
}
const std::vector<std::string>& CountersHandler::PhoneCounters() {
  static const std::vector<std::string> counters = {AvailableProgressionsCounter, CollectionsCounter,
                                                    GiftsCounter};
  return counters;
}

void CountersHandler::Init(EventMachine& eventMachine, passes::QuestNews* dailyQuests,
                           story::MissionsHandler& missions) {
  _eventMachine = &eventMachine;
  _dailyQuests = dailyQuests;
  _missions = missions;
}

void CountersHandler::AddListeners() {
  _listening.Add(_eventMachine->OnDailyQuestsShow, this, &CountersHandler::OnDailyQuestsShow);
  // The daily quests may be null; the event machine and the missions may not.
  if (_dailyQuests) {
    _listening.Add(_dailyQuests->OnQuestsRewardReceivedEvent, this, &CountersHandler::WatchDailyQuests);
    _listening.Add(_dailyQuests->OnItemRewardReceivedEvent, this, &CountersHandler::OnQuest);
    _listening.Add(_dailyQuests->OnItemSkippedEvent, this, &CountersHandler::OnQuest);
  }
  _listening.Add(_missions->OnCompleteEvent, this, &CountersHandler::OnMissionComplete);
}
// Every subscription went through _listening, so clearing it drops them all, with or without daily
// quests.
void CountersHandler::RemoveListeners() { _listening.Clear(); }

void CountersHandler::WatchDailyQuests() { _provider.WatchCounter(DailyQuestsCounter); }

void CountersHandler::OnMissionComplete(story::IMission* mission) {
  auto found = MissionCounters().find(mission->GetID());
  // A mission without an entry in the table counts nothing.
  if (found == MissionCounters().end()) return;
  // Completing "m5" again while its counter is 1 leaves it at 1; after the player has looked, it
  // can rise again.
  if (_provider.GetCount(found->second) < 1) _provider.IncrementCounter(found->second, 1);
}

// The first function builds the handler from the provider alone; the second passes in the other
// parts of the game through Init.
static const scene::SceneObject<CountersHandler> row(
    "CountersHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<CountersHandler>(*game.ProviderContainer->CountersProvider);
    },
    [](scene::GamePlayHandler& game, CountersHandler& self) {
      self.Init(*game.EventMachine, game.DailyQuestsController, *game.MissionsHandler);
    });

}  // namespace state
