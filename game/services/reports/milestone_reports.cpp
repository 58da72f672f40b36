/*
 * Turns game progress and interface signals into analytics events. AddListeners subscribes to the
 * player, registration, vote and event-machine signals that the links provide, and the handlers
 * run later, when those signals fire. Kill, stunt and playtime counts go through LogCounter and
 * LogMinutes, which let a few round numbers through and send them to both the main provider and
 * Firebase. Votes and clicks go to the main provider alone. Gifts and missions come in through
 * static calls that find the live object by the shared _instance pointer and reach Firebase alone.
 */
#include "game/services/reports/milestone_reports.h"

#include <algorithm>

#include "game/core/time/registration_provider.h"
#include "game/profile/vote_provider.h"
#include "game/services/outside/firebase_analytics_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/player_provider.h"

namespace services {

MilestoneReports::MilestoneReports(AnalyticsProvider& provider, const AnalyticsLinks& links)
    : EventFamily(provider), _links(links) {
  // The object built last becomes the one the static calls use.
  _instance = this;
}
MilestoneReports::~MilestoneReports() {
  // Clears the pointer only if it still names this object, so destroying an older instance after a
  // newer one is built leaves the newer one reachable.
  if (_instance == this) _instance = nullptr;
}

void MilestoneReports::AddListeners() {
  state::PlayerProvider& player = _links.player;
  // The returned handler keeps the bare pointer, not a copy of the text. That works for string
  // literals; a pointer into a temporary string would dangle by the time the event fires.
  auto count = [this](const char* name) {
    return [this, name](state::PlayerCounterEvent event) { LogCounter(name, event.Current); };
  };
  Listen(player.OnKillsCountChangedEvent, count("lifetime_kills"));
  Listen(player.OnStuntsCountChangedEvent, count("lifetime_stunts"));
  Listen(player.OnKillsSessionRecordChangedEvent, count("session_record_kills"));
  Listen(player.OnStuntsSessionRecordChangedEvent, count("session_record_stunts"));
  auto minutes = [this](const char* name) { return [this, name](int value) { LogMinutes(name, value); }; };
  Listen(_links.registration.OnPlaytimeMinutesChangedEvent, minutes("lifetime_minutes"));
  Listen(_links.registration.OnPlaytimeMinutesSessionRecordChangedEvent, minutes("session_record_minutes"));

  Listen(_links.votes.OnVoteShowEvent, [this](const std::string& vote, const std::string& placement) {
    _provider.LogEvent("vote_show", {{"title", vote}, {"placement", placement}});
  });
  auto voted = [this](const char* name) {
    return [this, name](const std::string& vote, int votes, int clicks) {
      _provider.LogEvent(name, {{"title", vote}, {"votes", votes}, {"clicks", clicks}});
    };
  };
  Listen(_links.votes.OnVoteMakeEvent, voted("vote_make"));
  Listen(_links.votes.OnVoteCloseEvent, voted("vote_close"));
  FollowClicks();
}

// Only these numbers are told; one that is jumped over is not.
void MilestoneReports::LogCounter(const std::string& name, int count) {
  // The match is exact: a count of 20 for "lifetime_kills" sends "lifetime_kills" with count 20
  // and then "lifetime_kills_x20" to Firebase, while 19 or 21 sends nothing.
  constexpr int kTold[] = {5, 10, 20, 30, 50, 80, 100};
  if (std::ranges::find(kTold, count) == std::end(kTold)) return;
  _provider.LogEvent(name, "count", int32_t(count));
  _links.firebase.LogEvent(Event(name + "_x" + std::to_string(count)));
}

void MilestoneReports::LogMinutes(const std::string& name, int minutes) {
  constexpr int kTold[] = {5, 10, 30, 60, 90, 100, 120};
  // Minutes must be in the list and GetDay() must be 0 at that moment; 30 minutes reached on any
  // other day is not told.
  if (std::ranges::find(kTold, minutes) == std::end(kTold) || _links.registration.GetDay() != 0) return;
  _provider.LogEvent(name, "count", int32_t(minutes));
  _links.firebase.LogEvent(Event(name + "_x" + std::to_string(minutes)));
}

void MilestoneReports::LogLifetimeDailyGift(int day) {
  constexpr int kTold[] = {1, 3, 5, 7, 10, 14};
  // The instance is tested first, so a call before construction or after destruction does nothing.
  // Day 7 gives "lifetime_daily_gift_d7"; day 6 gives nothing.
  if (_instance && std::ranges::find(kTold, day) != std::end(kTold))
    _instance->_links.firebase.LogEvent(Event("lifetime_daily_gift_d" + std::to_string(day)));
}

void MilestoneReports::LogLifetimeMissionComplete(const std::string& id) {
  // Ids are compared as whole strings, so "m1" does not match "m12" or "m13".
  constexpr std::string_view kTold[] = {"m5", "m6", "m8", "m12", "m13"};
  if (_instance && std::ranges::find(kTold, id) != std::end(kTold))
    _instance->_links.firebase.LogEvent(Event("lifetime_mission_complete_" + id));
}

void MilestoneReports::FollowClicks() {
  state::EventMachine& events = _links.events;
  auto titled = [this](const char* name) {
    return [this, name](const std::string& title) { _provider.LogEvent(name, "title", title); };
  };
  Listen(events.OnInventoryCategorySelect, titled("inventory_category_select"));
  Listen(events.OnMenuViewed, titled("menu_view"));
  Listen(events.OnButtonClicked, titled("btn_click"));
  Listen(events.OnMyItemInInventorySelected,
         [this](state::ItemObject* item) { _provider.LogEvent("inventory_select", "title", item->Key()); });
  Listen(events.OnWindowShow, [this](const std::string& name) { _provider.LogEvent("window_show_" + name); });
  Listen(events.OnWindowClose,
         [this](const std::string& name) { _provider.LogEvent("window_close_" + name); });
  Listen(events.OnSimpleEvent, [this](const std::string& name) { _provider.LogEvent(name); });
  Listen(events.OnPlayerFastTravelVisible, [this](const std::string& placement) {
    // The new placement is stored while the old one is returned for the comparison. Repeats in a
    // row are dropped, but the sequence A, A, B, A tells A, B and A again.
    if (std::exchange(_lastFastTravelPlacement, placement) != placement)
      _provider.LogEvent("mission_fast_travel_visible", "title", placement);
  });
  Listen(events.OnPlayerFastTravel,
         [this](const engine::Vec3&, const engine::Quat&, const std::string& placement) {
           _provider.LogEvent("mission_fast_travel", "title", placement);
         });
}

}  // namespace services
