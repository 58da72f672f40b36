/*
 * Checks events from their making to the journal, where the back-ends' calls are written down.
 * Most cases start the game in its menu on a test engine, raise something through the real
 * providers and read the entries back with Reports. The back-end queue and the journal's limit are
 * tried on a Journal of their own, so the game's reports don't mix in.
 */
#include <gmock/gmock.h>

#include <thread>

#include "engine/base/errors.h"
#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/test_engine.h"
#include "game/core/device/consent_provider.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/start/start_in_menu.h"
#include "game/core/time/registration_provider.h"
#include "game/services/ad_revenue.h"
#include "game/services/analytics_provider.h"
#include "game/services/outside/app_metrica_analytics_provider.h"
#include "game/services/outside/appmetica_service_component.h"
#include "game/services/outside/firebase_module.h"
#include "game/services/reports/event_family.h"
#include "game/state/events/event_payloads.h"
#include "game/testing/reports.h"

namespace services {
namespace {

using game::test::Reports;
using testing::ElementsAre;

// Keeps the order of the map, so a test can check the order of sending as well as the names.
std::vector<std::string> KeysOf(const engine::Json& map) {
  std::vector<std::string> keys;
  for (const auto& [key, value] : map.Members()) keys.push_back(key);
  return keys;
}

TEST(AnalyticsEventTest, WritesItselfForDiagnostics) {
  EXPECT_EQ(Event("a").ToString(), "a []");
  EXPECT_EQ(Event::One("a", {"wait", 2.5}).ToString(), "a [wait: 2.5]");
  EXPECT_EQ(Event("a", {{"x", "1"}, {"n", 7}}).ToString(), "a [x: 1, n: 7]");
  // An int fills only its own field; the 64-bit one stays 0.
  EXPECT_EQ(Param("count", 7).LongValue, 0);
}

struct AnalyticsTest : testing::Test {
  engine::test::TestEngine running;

  void Start(int day = 0) {
    core::StartInMenu();
    if (day > 0) running.Seconds(0);
    core::WaitForMenu(running);
  }
  static core::ProviderContainer& Game() { return *core::ProviderContainer::Instance; }
  static AnalyticsProvider& Analytics() { return *Game().AnalyticsProvider; }
};

TEST_F(AnalyticsTest, StartIsReportedInOrderWithTheCommonValues) {
  Start();
  EXPECT_THAT(Reports::Names(), ElementsAre("config_load", "game_start", "main_menu"));
  const engine::Json menu = Reports::Named("main_menu").front();
  // Ten keys only: the menu has no player, so weapon, driver, vehicle, sector and position must be
  // missing.
  EXPECT_THAT(KeysOf(menu), ElementsAre("days_since_reg", "days_since_reg_calendar", "bots_enabled",
                                        "police_enabled", "segment", "playtime_minutes", "session_minutes",
                                        "session_time", "session_num", "user_id"));
  EXPECT_EQ(menu["user_id"].AsText(), Game().RegistrationProvider->GetId());
  const engine::Json start = Reports::Named("game_start").front();
  EXPECT_EQ(start["count"].AsInt(), Game().RegistrationProvider->GetSessions());
  EXPECT_EQ(start["discount_event"].AsText(), "unknown");
  // The buffer leaves at once.
  const auto entries = Reports::Journal().Entries();
  // at() throws if "main_menu" is the last entry, so a missing flush fails the test too.
  for (size_t i = 0; i < entries.size(); ++i) {
    if (entries[i].Name == "main_menu") EXPECT_EQ(entries.at(i + 1).Call, "SendEventsBuffer");
  }
}

TEST_F(AnalyticsTest, FirstOfANameCountsAndNumbersStayWhole) {
  Start();
  // One name clashes with a common value, one occurs twice, and 2 to the power of 40 doesn't fit
  // 32 bits. The flag sends the event to Firebase as well.
  Analytics().LogEvent({"x", {{"session_num", "mine"}, {"a", 1}, {"a", 2}, {"b", int64_t(1) << 40}}}, true);
  const engine::Json sent = Reports::Named("x").front();
  // The common values are set first, so the event's own "mine" gives way to the real session
  // number.
  EXPECT_EQ(sent["session_num"].AsInt(), Game().RegistrationProvider->GetSessions());
  EXPECT_EQ(sent["a"].AsInt(), 1);
  EXPECT_EQ(sent["b"].AsInt(), int64_t(1) << 40);
  // Firebase gets no common values, so here the event's own session_num stays, and the doubled "a"
  // appears once.
  EXPECT_THAT(KeysOf(Reports::Named("x", Journal::Firebase).front()), ElementsAre("session_num", "a", "b"));
}

TEST_F(AnalyticsTest, NothingIsKeptWithoutConsent) {
  Start();
  Game().ConsentProvider->SetDataCollectionState(false);
  Game().ConsentProvider->Save();
  // Raised by hand, since it is this event that makes the provider read the consent again.
  Game().ConsentProvider->OnConsentUpdated();
  ASSERT_FALSE(Game().ConsentProvider->AllowDataCollection());
  Analytics().LogEvent({"x"}, true);
  // Skips LogEvent and its check on purpose: the journal has to refuse the entry by itself.
  Reports::Journal().Write(Journal::Firebase, "LogEvent", "past the gate");
  Game().ConsentProvider->SetDataCollectionState(true);
  Game().ConsentProvider->Save();
  Game().ConsentProvider->OnConsentUpdated();
  // Shows that collecting works again, so the empty results below mean dropped reports rather than
  // a provider that stayed off.
  Analytics().LogEvent("y");
  EXPECT_EQ(Reports::Names().back(), "y");
  EXPECT_TRUE(Reports::Named("x").empty());
  EXPECT_TRUE(Reports::Named("past the gate", Journal::Firebase).empty());
}

TEST_F(AnalyticsTest, OtherThreadsSendTheLastCommonValues) {
  Start();
  // Start has already sent reports from the main thread, which left the common values that this
  // thread must reuse. The join makes sure the report is written before it is read.
  std::thread([] { Analytics().LogEvent("elsewhere", "n", 3); }).join();
  const engine::Json sent = Reports::Named("elsewhere").front();
  EXPECT_EQ(sent["n"].AsInt(), 3);
  EXPECT_EQ(sent["user_id"].AsText(), Game().RegistrationProvider->GetId());
}

TEST_F(AnalyticsTest, ChangedSettingIsReported) {
  Start();
  Game().SettingsProvider->ReportGameSettingChanged(core::GameSetting::Police, false,
                                                    state::SettingsShowContext::Gameplay);
  const engine::Json sent = Reports::Named("settings_changed").front();
  EXPECT_EQ(sent["setting"].AsText(), "police");
  EXPECT_EQ(sent["value"].AsInt(-1), 0);
  EXPECT_EQ(sent["context"].AsText(), "gameplay");
}

// The run with the older stored date sees a new day and reports it. The next run finds the day
// unchanged, so DayChanged holds the report back.
TEST_F(AnalyticsTest, SeventhDayIsReportedOnce) {
  Start();
  running.Restart();
  // Eight days before: the clock of a test begins at the same date every time.
  engine::ThePreferences().Set(core::RegistrationProvider::DayKey,
                               std::string("2025-12-25T00:00:00.0000000Z"));
  Start();
  EXPECT_EQ(Reports::Named("day_7", Journal::Firebase).size(), 1u);
  running.Restart();
  Start();
  EXPECT_TRUE(Reports::Named("day_7", Journal::Firebase).empty());
}

TEST_F(AnalyticsTest, EventsWaitForTheServiceToBeActive) {
  Start();
  // A separate journal and back-end, not yet initialized, so nothing may be written until
  // Initialize is called.
  Journal journal;
  AppMetricaAnalyticsProvider backEnd(*Game().RegistrationProvider, nullptr, journal);
  for (const char* name : {"1", "2"}) backEnd.LogEvent(Event(name));
  backEnd.LogAdRevenue({}, engine::Json::Map());
  EXPECT_TRUE(journal.Entries().empty());
  backEnd.Initialize();
  backEnd.LogEvent(Event("3"));
  std::vector<std::string> calls;
  for (const auto& entry : journal.Entries()) calls.push_back(entry.Call + " " + entry.Name);
  // The user id is set before activation, then the two waiting events follow in their order, ahead
  // of the third. The ad revenue handed over early leaves no entry. "Activate " ends in a space
  // because its name is empty.
  EXPECT_THAT(calls, ElementsAre("SetUserProfileID " + Game().RegistrationProvider->GetId(), "Activate ",
                                 "ReportEvent 1", "ReportEvent 2", "ReportEvent 3"));
}

// What a feature raises must go on whatever becomes of the report.
struct FailingReports : EventFamily {
  FailingReports(AnalyticsProvider& provider, engine::Event<int>& source)
      : EventFamily(provider), source(source) {}
  void AddListeners() override { Listen(source, &FailingReports::OnRaised); }
  void OnRaised(int value) {
    // Counted before the throw, so the failing call is included.
    ++heard;
    if (value == 1) throw engine::InvalidOperation("no report");
  }
  engine::Event<int>& source;
  int heard = 0;
};

TEST_F(AnalyticsTest, FailingReportDoesNotStopWhoeverRaisedTheEvent) {
  Start();
  engine::Event<int> source;
  FailingReports reports(Analytics(), source);
  reports.AddListeners();
  int after = 0;
  // Added after the reports, so an exception that escaped from them would keep this listener from
  // running.
  source.Add([&](int) { ++after; });
  // Announced before the raise, as the failure is expected to end up in the log instead of
  // reaching the caller.
  engine::test::ExpectLog("no report");
  source(1);
  source(2);
  EXPECT_EQ(after, 2);
  reports.RemoveListeners();
  // Only the plain listener is left to hear this one: heard stays at 2, from the values 1 and 2,
  // and the source counts one listener.
  source(2);
  EXPECT_EQ(reports.heard, 2);
  EXPECT_EQ(source.Count(), 1);
}

TEST(JournalTest, KeepsTheNewest) {
  Journal journal;
  // Writes one entry more than fits, so "0" is pushed out and "1" becomes the oldest.
  for (size_t i = 0; i <= Journal::Capacity; ++i) journal.Write(Journal::Firebase, "x", std::to_string(i));
  EXPECT_EQ(journal.Entries().size(), Journal::Capacity);
  EXPECT_EQ(journal.Entries().front().Name, "1");
}

}  // namespace
}  // namespace services
