// The rules of a race that need no city.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/testing/test_engine.h"
#include "game/core/time/time_scale_provider.h"
#include "game/minigames/races/ai/race_car_driving.h"
#include "game/minigames/races/races_settings.h"
#include "game/minigames/races/session/race_pause_controller.h"
#include "game/minigames/races/session/race_recovery.h"
#include "game/minigames/races/tracks/race_route_builder.h"
#include "game/minigames/races/tracks/race_route_trackers.h"
#include "game/minigames/races/ui/race_reward_views.h"
#include "game/minigames/races/ui/race_route_map_view.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace minigames {

namespace {

using engine::Vec2;
using engine::Vec3;
using testing::ElementsAre;

// Two laps of a triangle: north, a right turn, east, and back.
struct RaceRulesTest : testing::Test {
  // Member initialisers run before this body, so route is constructed from a track that has no
  // laps yet, and track has to stay declared above it.
  RaceRulesTest() {
    RaceTrackLapData lap;
    lap.checkpoints = {{{0, 0, 100}, {}}, {{100, 0, 100}, {}}};
    track.laps = {lap, lap};
  }
  RaceCarTrackData track;
  // One leg for each gate of a lap, in order: to the first checkpoint, to the second, and back to
  // the finish at the grid.
  RaceRoute route{track, {{{}, {0, 0, 100}}, {{0, 0, 100}, {100, 0, 100}}, {{100, 0, 100}, {}}}};
};

TEST_F(RaceRulesTest, OnlyTheGateThatIsDueCounts) {
  RaceProgress progress(track);
  // The way to the first gate runs north and the second lies due east of it, hence 90 degrees to
  // the right.
  EXPECT_NEAR(progress.TryGetTargetTurn(75).value(), 90, 0.1);
  EXPECT_FALSE(progress.TryPass(0, 1, false)) << "skipped";
  EXPECT_FALSE(progress.TryPass(0, 2, true)) << "the finish, on the way from the grid";
  // Gate 0 of lap 1 has the same position as gate 0 of lap 0, so only the lap number can tell them
  // apart.
  EXPECT_FALSE(progress.TryPass(1, 0, false)) << "the next lap's, at the same place";
  for (int lap : {0, 1}) {
    EXPECT_TRUE(progress.TryPass(lap, 0, false));
    EXPECT_FALSE(progress.TryPass(lap, 0, false)) << "again";
    EXPECT_TRUE(progress.TryPass(lap, 1, false));
    EXPECT_FALSE(progress.IsFinished());
    // With two checkpoints in a lap, index 2 is the finish. It has to be passed in both laps, but
    // only the second time ends the race.
    EXPECT_TRUE(progress.TryPass(lap, 2, true));
  }
  EXPECT_TRUE(progress.IsFinished());
  // Two laps of two checkpoints and a finish make six gates; the checkpoint counts come to one
  // fewer.
  EXPECT_EQ(progress.PassedGates(), 6);
  EXPECT_EQ(progress.PassedCheckpoints(), 5);
  EXPECT_EQ(progress.TotalCheckpoints(), 5);
  // With no gate left there is no turn to tell, so the optional comes back empty.
  EXPECT_FALSE(progress.TryGetTargetTurn(0));
}

TEST_F(RaceRulesTest, StandingsGoByFinishThenGatesThenDistanceThenThePlayer) {
  // The names spell the expected order. Here b has finished second with more distance than a, c
  // has a gate more than d, and d is further on than e. The player e and the opponent f are level
  // in everything else, so the tie goes to the player.
  std::vector<RaceStanding> all{{1, "g", false, 0, -1, 0}, {2, "f", false, 0, 3, 10},
                                {9, "e", true, 0, 3, 10},  {4, "d", false, 0, 3, 50},
                                {5, "c", false, 0, 4, 0},  {6, "b", false, 2, 6, 9},
                                {7, "a", false, 1, 6, 0}};
  // std::sort may swap equal elements, so the comparison itself has to decide between e and f.
  std::sort(all.begin(), all.end());
  std::string order;
  for (auto& standing : all) order += standing.Name;
  EXPECT_EQ(order, "abcdefg");
  EXPECT_EQ(RaceStanding::GetPlayerPosition(all), 5);
  // Nobody has the id 8, and positions count from 1, so 0 means not found.
  EXPECT_EQ(RaceStanding::GetParticipantPosition(all, 8), 0);
}

TEST_F(RaceRulesTest, TimeOffTheRouteRunsOutUnlessHeComesBack) {
  // The first leg runs along x = 0, so the positions below are 16 m and 14 m beside it: one just
  // outside the corridor, one just inside.
  RaceRouteTracker tracker(route, {}, false);
  tracker.UpdatePosition({-16, 0, 50}, 9);
  EXPECT_TRUE(tracker.IsOutside());
  tracker.UpdatePosition({-14, 40, 50}, 9);
  EXPECT_EQ(tracker.RemainingTime(), 10) << "height does not count for cars";
  // The nine seconds spent outside before the return are forgotten. These nine and the one that
  // follows make up the full ten.
  tracker.UpdatePosition({-16, 0, 50}, 9);
  EXPECT_FALSE(tracker.HasExpired());
  tracker.UpdatePosition({-16, 0, 50}, 1);
  EXPECT_TRUE(tracker.HasExpired());
}

TEST_F(RaceRulesTest, AGateIsMissedOnceHeHasLeftItBehind) {
  // The gate that is due stands at z = 100. The first two cases go by 13 m beside it and miss it
  // only once they are beyond it. The third comes within 20 m, falls back to 30 m and has missed
  // it. The fourth never gets nearer than 30 m, which is more than the 25 given to the tracker,
  // and may turn round.
  const struct {
    std::vector<Vec3> way;
    bool missed;
  } cases[] = {{{{13, 0, 50}, {13, 0, 99}}, false},
               {{{13, 0, 50}, {13, 0, 101}}, true},
               {{{0, 0, 50}, {0, 0, 80}, {0, 0, 70}}, true},
               {{{0, 0, 50}, {0, 0, 70}, {0, 0, 20}}, false}};
  for (auto& [way, missed] : cases) {
    RaceProgress progress(track);
    RaceRouteProgress along(route, progress);
    RaceCheckpointTracker tracker(progress, 25, &along);
    // The tracker holds a pointer to along, so along takes each position first; otherwise the two
    // would be a step apart.
    for (Vec3 at : way) along.UpdatePosition(at), tracker.UpdatePosition(at);
    EXPECT_EQ(tracker.IsMissed(), missed) << way.back().z;
  }
}

TEST_F(RaceRulesTest, ProgressDoesNotJumpAcrossAHairpin) {
  // Out along x = 0, 6 m across, and back along x = 6.
  const RaceRoute hairpin(track, {{{}, {0, 0, 100}, {6, 0, 100}, {6, 0, 0}}});
  RaceProgress progress(track);
  RaceRouteProgress along(hairpin, progress);
  along.Reset({0, 0, 20});
  // This point is 1 m from the way back and 5 m from the way out. Taking the nearest leg would
  // give 100 + 6 + 78 = 184 m, but coming from 20 m he can only be at 22.
  along.UpdatePosition({5, 0, 22});
  EXPECT_NEAR(along.Distance(), 22, 0.01);
}

TEST_F(RaceRulesTest, DetoursToRoadNodesBehindTheEndsAreCut) {
  // The second point lies 5 m behind the start and the fourth 6 m beyond the end. Keeping them
  // would make a driver turn round twice.
  EXPECT_THAT(RaceRouteBuilder::RemoveEndpointDetours({{}, {0, 0, -5}, {0, 0, 50}, {0, 0, 106}, {0, 0, 100}}),
              ElementsAre(Vec3(), Vec3(0, 0, 50), Vec3(0, 0, 100)));
  // Here the way goes on sideways from the point behind the start, so that point belongs to the
  // road and all four stay.
  EXPECT_EQ(RaceRouteBuilder::RemoveEndpointDetours({{}, {0, 0, -5}, {5, 0, -5}, {5, 0, 50}}).size(), 4u);
  // The road runs 0.9 m beside the start, and its node lies 5 m back. The way should join the road
  // level with the start, at z = 0, without driving back to the node.
  const auto besideTheRoad =
      RaceRouteBuilder::RemoveEndpointDetours({{}, {0.2f, 0, 0.1f}, {0.9f, 0, -5}, {0.9f, 0, 50}});
  EXPECT_THAT(besideTheRoad, ElementsAre(Vec3(), Vec3(0.9f, 0, 0), Vec3(0.9f, 0, 50)));
}

TEST_F(RaceRulesTest, OpponentsBrakeInTimeForCorners) {
  const RaceCarDrivingSettings driving;
  // The sharper the corner the lower the speed: 9 degrees still allow the full 200 km/h, a right
  // angle only 50.
  for (auto [angle, kmh] : {std::pair(9.0f, 200.0f), {20, 119.1f}, {90, 50}, {170, 25.9f}}) {
    EXPECT_NEAR(RaceCarSpeedPlanner::GetCornerSpeed(200, angle, driving), kmh, 0.1);
  }
  // The first two points are only 5 cm apart, yet the right angle behind them has to be noticed.
  // It allows 50 km/h at the corner, and 56 m before it there is room to brake from 101.4.
  const Vec3 corner[] = {{0, 0, 56}, {0.05f, 0, 56}, {50, 0, 56}};
  EXPECT_NEAR(RaceCarSpeedPlanner::GetRouteSpeed(corner, 0, {}, Vec3::Forward(), 200, driving), 101.4, 0.1);
}

TEST_F(RaceRulesTest, WhoIsRecoveredAndWhen) {
  const RaceRecoverySettings settings;
  const struct {
    float kmh;
    bool destroyed, isBot;
    // Counted in updates of 0.25 s, so 8 means two seconds of crawling and 4 means one second
    // after being destroyed.
    int quarterSeconds;  // 0: never
  } cases[] = {{3, false, true, 8}, {7, false, true, 0}, {0, false, false, 0}, {50, true, false, 4}};
  for (auto [kmh, destroyed, isBot, expected] : cases) {
    RaceRecoveryState state(settings);
    int due = 0;
    // Stops at the first update that asks for recovery; after 39 of them, nearly ten seconds, due
    // stays 0.
    for (int i = 1; i < 40 && !due; ++i) due = state.Update(0.25f, kmh, destroyed, isBot) ? i : 0;
    EXPECT_EQ(due, expected) << kmh;
    // Being stuck depends on speed alone. The player at 0 km/h counts as stuck too, although he is
    // not recovered for it.
    EXPECT_EQ(state.IsStuck(), kmh < 5);
  }
  RaceRecoveryState state(settings);
  // A retry falls due after half a second even for an undamaged car at full speed.
  state.Retry();
  EXPECT_FALSE(state.Update(0.25f, 50, false, false));
  EXPECT_TRUE(state.Update(0.25f, 50, false, false));
}

TEST_F(RaceRulesTest, APauseEndsOnlyAfterAnUndisturbedCountdown) {
  engine::test::TestEngine engine;
  scene::IApplicationEventsProvider application;
  core::TimeScaleProvider clock;
  bool blocked = false;
  RacePauseController pause(application, clock, 3, [&](bool now) { blocked = now; });
  pause.Activate();
  application.OnApplicationFocusEvent(false);
  // Without focus no time counts, however much passes, so the countdown has not even begun.
  pause.UpdateFrame(60);
  EXPECT_TRUE(blocked && clock.Paused() && !pause.IsResuming());
  application.OnApplicationFocusEvent(true);
  pause.UpdateFrame(60);
  pause.UpdateFrame(2);
  EXPECT_EQ(pause.RemainingTime(), 1) << "the long frame of the return is not counted";

  // A pause by somebody else during the countdown starts it afresh: the one second left becomes
  // three again, and the first frame after that pause is not counted either.
  clock.Pause();
  pause.UpdateFrame(5);
  clock.Play();
  pause.UpdateFrame(5);
  EXPECT_EQ(pause.RemainingTime(), 3);
  pause.UpdateFrame(3);
  EXPECT_FALSE(blocked || clock.Paused());

  pause.Pause();
  EXPECT_EQ(clock.PauseCount(), 2);
  // Deactivating lets go of input and clock at once, without a countdown.
  pause.Deactivate();
  EXPECT_FALSE(blocked || clock.Paused());
}

TEST_F(RaceRulesTest, PayFollowsDurationAndPlace) {
  const RaceRewardsSettings pay;
  // The mean of 2 and 4 is 3 minutes, for which the base pay is 450 while the multiplier stays at
  // 1.
  track.MinDuration = 2, track.MaxDuration = 4;
  EXPECT_EQ(pay.GetBaseReward(track), 450);
  EXPECT_EQ(pay.GetFinishReward(450, 6), 135);
  // Half of 225 is 112.5; rounding away from zero would give 113.
  EXPECT_EQ(pay.GetFinishReward(225, 3), 112) << "halves go to the even neighbour";
  EXPECT_EQ(pay.GetStars(3), 1);
  EXPECT_EQ(pay.GetStars(6), 0);
}

TEST_F(RaceRulesTest, TimesAndMapsAreWrittenPlainly) {
  EXPECT_EQ(RaceTimeFormatter::Format(61.5f), "01:01.50");
  EXPECT_EQ(RaceTimeFormatter::Format(-3), "00:00.00");
  const Vec2 bend[] = {{0, 0}, {5, 0.2f}, {10, 0}, {10, 5}, {10, 10}};
  // The second point is 0.2 off the line between its neighbours, less than the tolerance of 0.8,
  // and the fourth lies exactly on one. Only the corner and the two ends remain.
  EXPECT_THAT(RaceMapProjection::Simplify(bend, 0.8f), ElementsAre(bend[0], bend[2], bend[4]));
  // The route covers 100 by 100 m. With a margin of 10 on each side the height allows 200 / 100 =
  // 2 per metre and the width 3.8, so the smaller one counts. From the middle at (50, 50), the
  // point is 50 m right and 50 m down, hence (100, -100).
  EXPECT_EQ(RaceMapProjection::Fit(*route.Points, {400, 220}, 10).Project({100, 0, 0}), Vec2(100, -100));
}

}  // namespace

}  // namespace minigames
