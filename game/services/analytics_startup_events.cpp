// The reports that trace one run from its start to the first moments of play.

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "game/core/device/memory_observer_provider.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/time/registration_provider.h"
#include "game/passes/sbp_provider.h"
#include "game/services/analytics_provider.h"
#include "game/services/outside/firebase_analytics_provider.h"
#include "game/shop/offers/discount_offer_group_data.h"
#include "game/shop/offers/discount_offer_provider.h"
#include "game/state/events/event_payloads.h"

namespace services {

// The days since registration that get a report of their own; day 4 and day 11 get none.
constexpr std::array kObservableDays = {5, 6, 7, 8, 9, 10};

// Puts the four session values first and the caller's own after them. Without links or an offer
// the sale is "unknown", and without links the quest count is 0.
std::vector<Param> AnalyticsProvider::CreateSessionParameters(std::vector<Param> more) const {
  std::string sale = "unknown";
  int quests = 0;
  if (_links) {
    if (_links->discounts.GetDataProvider().HasOffer())
      sale = _links->discounts.GetDataProvider().GetOffer()->id;
    // The daily quests count when they exist; otherwise those of the starter pass stand in.
    quests =
        (_links->dailyQuests ? *_links->dailyQuests : _links->starterPass.GetQuests()).GetQuestsTotalCount();
  }
  std::vector<Param> all = {{"count", _registrationProvider.GetSessions()},
                            {"discount_event", sale},
                            {"quest_count", quests},
                            {"device_memory", double(core::MemoryObserverProvider::GetTotalMemoryRounded())}};
  std::move(more.begin(), more.end(), std::back_inserter(all));
  return all;
}

void AnalyticsProvider::LogConfigLoad() { LogEvent("config_load", CreateSessionParameters()); }

void AnalyticsProvider::LogGameStart() {
  LogEvent("game_start", CreateSessionParameters());
  const int day = _registrationProvider.GetDay();
  // DayChanged keeps a second start on the same day from repeating the report. It goes to Firebase
  // directly rather than through this class's LogEvent, so it carries no common values and never
  // reaches AppMetrica.
  if (_registrationProvider.DayChanged() && std::ranges::count(kObservableDays, day) > 0)
    _links->firebase.LogEvent(fmt::format("day_{}", day));
}

// Reads the scenes through _links, so Initialize must have run, although CreateSessionParameters
// alone could do without.
void AnalyticsProvider::LogStartPlaying() {
  LogEvent("start_playing", CreateSessionParameters({{"duration", _links->scenes.GetLoadDurationRounded()}}));
}
void AnalyticsProvider::LogGamePlayBeforeReady() {
  LogEvent("gameplay_before_ready",
           CreateSessionParameters({{"duration", _links->scenes.GetLoadDurationRounded()}}));
}
void AnalyticsProvider::LogGamePlayAfterReady() {
  LogEvent("gameplay_after_ready", CreateSessionParameters());
}

void AnalyticsProvider::LogLoaderGate(const std::string& result, const std::string& stage,
                                      float waitSeconds) {
  // Rounds to tenths in double: 1.26 gives 12.6, then 13, then 1.3. Rounding back into a float
  // would send 1.2999999523 instead.
  const double wait = std::nearbyint(double(waitSeconds) * 10) / 10;
  LogEvent("loader_gate", CreateSessionParameters({{"result", result}, {"stage", stage}, {"wait", wait}}));
}

void AnalyticsProvider::LogStartupDeferredConfigFail(const std::string& reason) {
  LogEvent("startup_deferred_config_fail", CreateSessionParameters({{"reason", reason}}));
}

void AnalyticsProvider::LogGameSettingChanged(core::GameSetting setting, bool value,
                                              state::SettingsShowContext context) {
  // Each choice has two outcomes: whatever is not Bots is reported as "police", and whatever is
  // not MainMenu as "gameplay". A new value in either enum needs a case here, or it will be sent
  // under the wrong name.
  LogEvent("settings_changed",
           {{"setting", setting == core::GameSetting::Bots ? "bots" : "police"},
            {"value", int(value)},
            {"context", context == state::SettingsShowContext::MainMenu ? "main_menu" : "gameplay"}});
}

}  // namespace services
