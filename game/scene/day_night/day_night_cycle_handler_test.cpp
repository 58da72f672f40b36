/*
 * Runs the day and night clock in a test engine with a short day of 240 s and three plain looks.
 * What is checked is what a player would notice: the hour, the order of the announced periods, the
 * sun's pitch and the main light in the renderer. The tests cover restoring a stored time, a full
 * day, a change that is interrupted, and a time lapse with the saving that ends it.
 */
#include "game/scene/day_night/day_night_cycle_handler.h"

#include <gmock/gmock.h>

#include <limits>

#include "engine/base/clock.h"
#include "engine/render/renderer.h"
#include "engine/testing/test_engine.h"
#include "game/core/time/worker_settings.h"
#include "game/scene/day_night/day_time_storage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/storage/storage_record.h"
#include "game/testing/routine_host.h"

namespace scene {
namespace {

using core::DayPeriod;
using testing::ElementsAre;
using enum core::DayPeriod;

struct Host : game::test::RoutineHost, IApplicationEventsProvider {};

// The handler keeps references to host, data and storage; declared after them, it is destroyed
// before them.
struct DayNightCycleHandlerTest : testing::Test {
  engine::test::TestEngine engine;
  Host host;
  core::WorkerSettings worker;
  DayNightCycleManagerData data;
  state::Storage<DayTimeStorage> storage{"day_time.storage"};
  engine::Node& sun = engine::Node::Create("Sun");
  std::unique_ptr<DayNightCycleHandler> day;
  std::vector<DayPeriod> periods;

  DayNightCycleHandlerTest() {
    worker.enabled = true;
    worker.rate = 1;
    data.cycleWorker = &worker;
    data.dayDuration = 240;  // ten seconds an hour
    // The evening starts at 120 s and the night at 144 s, so each change of 5 s is over well
    // before the next.
    data.transitionSpeed = 5;
    data.dayParameters = Look(Day, 0, 50, 1);
    data.eveningParameters = Look(Evening, 0.5f, 8, 0.5f);
    data.nightParameters = Look(Night, 0.6f, -100, 0);
  }
  static EnvironmentParameters Look(DayPeriod period, float start, float angle, float light) {
    EnvironmentParameters look;
    look.dayPeriod = period;
    look.startPercent = start;
    look.skyboxParameters.angle = angle;
    // One number serves as intensity and shadow strength, so the night's 0 also turns the shadows
    // off.
    look.mainLight = {{}, light, light, int(engine::ShadowMode::Hard)};
    return look;
  }
  void Start() {
    day = std::make_unique<DayNightCycleHandler>(host, host, DayNightCycleBindings{sun}, data, storage);
    // Added before Starting, so that the period announced at the start is recorded too.
    day->OnDayPeriodChanged.Add([this](DayPeriod period) { periods.push_back(period); });
    day->Init();
    day->Starting();
    engine.Frames(1);
  }
  static const engine::Light& Sunlight() { return engine::TheRenderer().environment.mainLight; }
  // The arcsine only covers -90 to 90 degrees, so the night's -100 would read as -80; the tests
  // compare the pitch only by day and evening.
  float Pitch() const { return engine::DeltaAngle(0, -std::asin(sun.Forward().y) / engine::kDegToRad); }
};

TEST(DayNightClockTest, ReadsFractionsAsHours) {
  // Minutes are cut off, not rounded: 0.999 is 25113.6 s on the clock, 6:58:33, and reads 6:58.
  for (auto [fraction, hours, minutes] :
       {std::tuple{0.0f, 7, 0}, {0.5f, 19, 0}, {17 / 24.0f, 0, 0}, {0.999f, 6, 58}}) {
    EXPECT_EQ(DayNightCycleHandler::GetTimeAt(fraction), (DayNightTime{hours, minutes})) << fraction;
  }
  auto rounded = [](float seconds, int step) {
    return DayNightCycleHandler::GetTimeAt(
        DayNightCycleHandler::RoundPercentToMinutes(seconds / 86400, step));
  };
  EXPECT_EQ(rounded(449, 15), (DayNightTime{7, 0}));
  EXPECT_EQ(rounded(451, 15), (DayNightTime{7, 15}));
  // A step of 0 leaves the fraction alone, and 449 s hold seven whole minutes.
  EXPECT_EQ(rounded(449, 0), (DayNightTime{7, 7}));
}

TEST_F(DayNightCycleHandlerTest, GoesOnWhereItWasStored) {
  constexpr float kNaN = std::numeric_limits<float>::quiet_NaN();
  // 1.25 wraps to 0.25, six hours after 07:00; 0.55 is 13.2 hours, so 20:12; a damaged number
  // starts the day anew.
  for (auto [stored, hours, period] : {std::tuple{1.25f, 13, Day}, {0.55f, 20, Evening}, {kNaN, 7, Day}}) {
    storage.GetData() = {true, stored};
    periods.clear();
    Start();
    EXPECT_EQ(day->GetCurrentTime().Hours, hours);
    EXPECT_THAT(periods, ElementsAre(period));
  }
  data.dayDuration = 0;  // time stands still, and nothing but numbers is stored
  Start();
  // Losing the focus saves, which replaces the NaN left by the loop with the clock's 0.
  host.OnApplicationFocusEvent(false);
  EXPECT_EQ(storage.GetData().dayPercent, 0);
}

TEST_F(DayNightCycleHandlerTest, TheSunComesBackEveryDay) {
  Start();
  EXPECT_NEAR(Pitch(), 50, 0.1f);
  // Eight seconds past the evening's start leave room for the next check and the whole change.
  engine.Seconds(128);
  EXPECT_THAT(periods, ElementsAre(Day, Evening));
  EXPECT_NEAR(Pitch(), 8, 0.1f);
  EXPECT_NEAR(Sunlight().intensity, 0.5f, 0.01f);
  engine.Seconds(30);
  EXPECT_THAT(periods, ElementsAre(Day, Evening, Night));
  EXPECT_EQ(Sunlight().shadows, engine::ShadowMode::None);
  // Now at 250 s, past the end of the day at 240, so the day's look has to be back.
  engine.Seconds(92);
  EXPECT_THAT(periods, ElementsAre(Day, Evening, Night, Day));
  EXPECT_NEAR(Pitch(), 50, 0.1f);
  EXPECT_EQ(Sunlight().shadows, engine::ShadowMode::Hard);
}

TEST_F(DayNightCycleHandlerTest, WhoSetsTheTimeEndsAChange) {
  Start();
  engine.Seconds(122.5);  // in the middle of the change into the evening
  EXPECT_THAT(periods, ElementsAre(Day));
  day->SetDayPercent(0.7f);
  EXPECT_NEAR(Sunlight().intensity, 0, 0.001f);
  // Long enough for the interrupted change to have finished: the evening must not be announced
  // late, nor its light return.
  engine.Seconds(10);
  EXPECT_THAT(periods, ElementsAre(Day, Night));
  EXPECT_NEAR(Sunlight().intensity, 0, 0.001f);
}

TEST_F(DayNightCycleHandlerTest, ATimeLapseShowsOtherHoursAndStoresTheLast) {
  Start();
  day->BeginTimeLapse();
  // Past the evening's start, yet no period may be announced while the time lapse lasts.
  engine.Seconds(130);
  EXPECT_THAT(periods, ElementsAre(Day));
  day->ShowTimeLapse(0.3f, 0, 0);
  EXPECT_NEAR(Sunlight().intensity, 1, 0.001f);
  // 0.7 lies in the night, whose light is 0, so a weight of 0.75 leaves a quarter of the day's 1.
  day->ShowTimeLapse(0.3f, 0.7f, 0.75f);  // pulled towards the night
  EXPECT_NEAR(Sunlight().intensity, 0.25f, 0.001f);
  float before = 2;
  // The blend begins at about 0.417: the evening's anchor, 0.5 + 5/240, less 2.5 hours. 0.4
  // therefore still shows the full day, and the light falls from there on.
  for (float fraction : {0.4f, 0.45f, 0.5f, 0.52f}) {  // blends into the evening
    day->ShowTimeLapse(fraction, 0, 0);
    EXPECT_LT(Sunlight().intensity, before);
    before = Sunlight().intensity + (fraction < 0.41f ? 0.001f : 0);
  }
  day->EndTimeLapse(0.55f);
  EXPECT_THAT(periods, ElementsAre(Day, Evening));
  // Emptied in memory first, so that what is checked can only come from the saved record.
  storage.GetData() = {};
  storage.Load();
  EXPECT_TRUE(storage.GetData().saved);
  EXPECT_NEAR(storage.GetData().dayPercent, 0.55f, 0.001f);
}

}  // namespace
}  // namespace scene
