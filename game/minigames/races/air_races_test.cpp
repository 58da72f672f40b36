// Air races: their rules without a city, then one visit in the running game.

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/physics/collider.h"
#include "engine/ui/controls.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/map/guides/navigation_arrow.h"
#include "game/map/mini_map_module.h"
#include "game/minigames/races/races_settings.h"
#include "game/minigames/races/session/race_air_session.h"
#include "game/npc/units/car_unit.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/story/story_player.h"
#include "game/testing/street_watch.h"
#include "game/testing/vehicles/racer.h"
#include "game/vehicles/features/input/vehicle_input_system.h"
#include "game/vehicles/physics/aircraft/helicopter_controller.h"
#include "game/vehicles/physics/aircraft/simple_air_plane_controller.h"
#include "game/vehicles/physics/craft_fixture.h"

namespace minigames {

namespace {

using engine::Vec3;
using enum RaceSessionPhase;

// Due north at a height of 50 m, with rings at 100, 400 and 700.
struct AirRulesTest : testing::Test {
  // The curve runs on 100 m behind the last ring, and at x = 0 any sideways distance is simply x.
  AirRulesTest() {
    track.nodes = {{0, 50, 0}, {0, 50, 800}};
    track.rings = {{0, 50, 100}, {0, 50, 400}, {0, 50, 700}};
    track.LayOut();
  }

  // Lets him race from before the start, and says how near he came to that point.
  template <class Trial>
  float Race(Trial& trial, IRaceAirDriver& brain, Vec3 point) {
    // 15 m before the first ring at 22 m/s, the same as the default LaunchDistance and
    // LaunchSpeed.
    trial.Root().SetPose({0, 50, 85}, {});
    trial.Body().SetVelocity({0, 0, 22});
    // Binding comes first, since a plane's PrepareFlight does nothing without a vehicle.
    EXPECT_TRUE(brain.BindVehicle(trial.vehicle));
    trial.vehicle->SetInput(brain.GetVehicleInput());
    brain.PrepareFlight(22);
    brain.StartRace();
    float nearest = INFINITY;
    EXPECT_TRUE(trial.RunUntil(
        [&] {
          // The condition also drives the brain, once for each time that it is asked.
          brain.UpdateFrame(0.02f);
          nearest = std::min(nearest, (trial.Place() - point).Flat().Length());
          return brain.Progress().IsFinished();
        },
        45));
    // Never true, so this runs its full time and leaves him hovering or circling for the caller to
    // look at; nearest no longer changes.
    trial.RunUntil([&] { return brain.UpdateFrame(0.02f), false; }, 30);
    return nearest;
  }
  static Vec3 AddTower() {
    engine::Node& tower = engine::Node::Create("Tower");
    // Halfway between the first two rings and right on the curve, so whoever flies straight on
    // hits it.
    tower.SetPosition({0, 50, 250});
    tower.AddComponent<engine::BoxCollider>(Vec3(8, 100, 8));
    return tower.Position();
  }

  RaceAirTrackData track;
};

TEST_F(AirRulesTest, TheCurveIsMeasuredAndProjectedOnWithinAWindow) {
  const RaceAirSpline line(std::vector<RaceAirSplineNode>{{{0, 0, 0}, {}, {}}, {{100, 0, 0}, {}, {}}});
  EXPECT_NEAR(line.Length(), 100, 0.01);
  EXPECT_NEAR(line.GetDirection(0).x, 1, 1e-4) << "where it has no tangent";
  EXPECT_NEAR(line.GetPosition(line.GetProgress(30)).x, 30, 0.2);

  // Legs of 100, 20 and 100 m. The point is 5 m from the last leg, about 210 of 220 m along, and
  // 15 m from the first, about 10 m along.
  const Vec3 hairpin[] = {{0, 0, 0}, {0, 0, 100}, {20, 0, 100}, {20, 0, 0}};
  const RaceAirSpline bent = RaceAirSpline::Through(hairpin);
  EXPECT_GT(bent.Project({15, 0, 10}), 0.9f);
  // Confined to the first half, he gets the first leg although the last one is nearer; a driver
  // must not jump ahead where the track doubles back.
  EXPECT_LT(bent.Project({15, 0, 10}, 0, 0.5f), 0.1f);
  // Both near stretches, at about 0.05 and 0.95, are out of reach, so the result stays at the
  // start that was given.
  EXPECT_EQ(bent.Project({15, 0, 10}, 0.4f, 0.2f), 0.4f);
  // A curve without any nodes answers 0.
  EXPECT_EQ(RaceAirSpline().Project({1, 2, 3}), 0);
}

TEST_F(AirRulesTest, ARingCountsOnlyFromTheFrontAndFromWithin) {
  // The ring at 100 is where the race starts, so the first one to pass is that at 400.
  RaceAirProgress progress(track, 1);
  EXPECT_FALSE(progress.TryPass({0, 50, 410}, {0, 50, 390})) << "backwards";
  EXPECT_FALSE(progress.TryPass({0, 50, 690}, {0, 50, 710})) << "the finish too early";
  EXPECT_FALSE(progress.HasMissedCheckpoint());
  // In the right direction but outside the ring: this counts as a miss, unlike the two tries
  // above.
  EXPECT_FALSE(progress.TryPass({11.5f, 50, 390}, {11.5f, 50, 410}));
  EXPECT_TRUE(progress.HasMissedCheckpoint());
  // One long step through two rings has to count both, or a fast aircraft could lose one; it also
  // clears the miss.
  EXPECT_TRUE(progress.TryPass({10.5f, 50, 390}, {10.5f, 50, 710})) << "both, by the margin";
  EXPECT_TRUE(progress.IsFinished() && !progress.HasMissedCheckpoint());
}

TEST_F(AirRulesTest, AHelicopterGoesRoundATowerAndHoversBehindTheFinish) {
  vehicles::test::Trial<vehicles::HelicopterController> trial("dragonfly");
  const RacesHelicopterDriverConfig config;
  const auto brain = RaceAirDriverBrain::Create(track, config, 1, 1);
  // Measured level, so flying over the tower would give about 0; only a way round it passes.
  EXPECT_GT(Race(trial, *brain, AddTower()), 8);
  EXPECT_EQ(trial.Health().GetHealthPercent(), 1);
  // FinishCoastTime of 2.5 s at 22 m/s carries him 55 m beyond the finish, to z = 755.
  EXPECT_LT(Vec3::Distance(trial.Place(), {0, 50, 700 + 22 * 2.5f}), 6);
  EXPECT_LT(trial.Kmh(), 1);
}

TEST_F(AirRulesTest, APlaneGoesRoundATowerAndCirclesBehindTheFinish) {
  vehicles::test::Trial<vehicles::SimpleAirPlaneController> trial("pelican");
  const RacesHelicopterDriverConfig other;
  // The kind of config decides the kind of brain, and the one for helicopters has to refuse a
  // plane.
  EXPECT_FALSE(RaceAirDriverBrain::Create(track, other, 1, 1)->BindVehicle(trial.vehicle));
  const RacesPlaneDriverConfig config;
  const auto brain = RaceAirDriverBrain::Create(track, config, 1, 1);
  EXPECT_GT(Race(trial, *brain, AddTower()), 8);
  EXPECT_EQ(trial.Health().GetHealthPercent(), 1);
  // He leaves the finish at 700, flies 100 m on and has the centre 55 m to his right, so he should
  // be about 55 m from it.
  EXPECT_NEAR(Vec3::Distance(trial.Place(), {55, 50, 800}), 55, 10);
  // FinishSpeed is 18 m/s, or 64.8 km/h.
  EXPECT_NEAR(trial.Kmh(), 18 * 3.6f, 2);
}

TEST(AirTracksTest, AreGentleEnoughForHelicopters) {
  engine::test::TestEngine engine;
  for (auto [number, each] : engine::TheContent().Find<RaceMeetingData>("races/airport")->Tracks) {
    auto& track = dynamic_cast<RaceAirTrackData&>(*each);
    SCOPED_TRACE(track.Key());
    float steepest = 0;
    // The height of a unit vector is the sine of the slope, so the limit of 0.1 is a little under
    // 6 degrees. At the default cruise of 22 m/s that is a climb of 2.2 m/s, within the 2.4 that
    // 0.8 of the default ClimbSpeed gives.
    for (auto& sample : track.Spline().Samples())
      steepest = std::max(steepest, std::fabs(sample.Rotation.Forward().y));
    EXPECT_LT(steepest, 0.1f);
    // The turn at the middle one of three rings, hence the start at 2.
    for (size_t i = 2; i < track.rings.size(); ++i)
      EXPECT_LT(Vec3::Angle(track.rings[i - 1] - track.rings[i - 2], track.rings[i] - track.rings[i - 1]), 60)
          << i;
  }
}

struct AirRacesTest : testing::Test {
  struct QuietGame : engine::test::GameRun {
    // Done while the game is being built, before walker and racer exist.
    QuietGame() { game::test::KeepStreetsEmpty(), game::test::KeepStoryAway(); }
  };

  static bool Shows(const char* element) { return engine::TheUi().FindElement(element) != nullptr; }
  void MoveTo(Vec3 position, Vec3 forward) {
    // Sets the place directly and then gives the game a moment to notice it.
    racer.Session().PlayerVehicle()->Transform()->SetPose(position, engine::Quat::LookRotation(forward));
    game.Seconds(0.1);
  }
  void ExpectHeStaysUp() {
    const float height = racer.driver.Position().y;
    game.Seconds(2);
    // Climbing is fine; only a drop of 4 m or more within the two seconds fails.
    EXPECT_GT(racer.driver.Position().y, height - 4) << racer.pilot.Where();
  }

  // The order matters: walker refers to game, and racer to both, so they are built after it and
  // destroyed before it.
  QuietGame game;
  game::test::Walker walker{game};
  game::test::Racer racer{game, walker};
};

TEST_F(AirRacesTest, TheCarSeriesOpensThemAndHeHoversBehindTheFinish) {
  racer.WalkIn(RacingMeetingTransport::Air);
  // Before the car series is done he can look in, but not choose an aircraft.
  game.WaitForElement("Unavailable");
  EXPECT_FALSE(game.WaitForElement("ChooseVehicle").Require<engine::Button>().IsInteractable());
  game.Tap("Confirm");
  racer.WaitFor(Idle);
  ASSERT_TRUE(walker.WalkTo({900, -1150}));

  const auto& cars = *engine::TheContent().Find<RaceMeetingData>("races/school_parking");
  // Enters a result for each of the car tracks directly, which spares the test from driving them.
  for (auto [number, track] : cars.Tracks) racer.Races().Rewards().Complete(cars, {track, 1, 4, 100});
  racer.WalkIn(RacingMeetingTransport::Air);
  racer.Start(1, "units/dragonfly");
  ASSERT_TRUE(racer.Race(130)) << racer.pilot.Where();
  EXPECT_EQ(racer.Session().Result()->Position, 1);
  // The last in the standings is the slowest opponent, so this speaks for all of them.
  EXPECT_GE(racer.Session().GetStandings().back().PassedGates, 4) << "the opponents find their way too";
  EXPECT_EQ(game.WaitForElement("TotalMoney").Require<engine::Label>().Text(), "936");
  game.Seconds(30);
  const RaceTrackPose finish = racer.Session().PlayerProgress()->Target();
  // Seen from the finish, z is the way flown beyond it, whichever way the track points. Straight
  // on, the next check allows 60 to 120 m.
  const Vec3 behind = finish.Rotation.Inverse() * (racer.driver.Position() - finish.Position);
  EXPECT_LT(Vec3::Distance(behind, {0, 0, 90}), 30) << racer.pilot.Where();
  EXPECT_LT(std::fabs(racer.driver.Speed()), 2);

  game.Tap("CloseRaces");
  // Closing the races in mid-air must not let him fall.
  ExpectHeStaysUp();
  ASSERT_TRUE(racer.pilot.Land({900, 0, -1135})) << racer.pilot.Where();
  racer.WaitFor(Preview);
  game.Tap("CloseRaces");

  engine::Node& helicopter = *racer.driver.Vehicle()->GetTransform();
  // 30 m away and near the ground, so that he is out of the place before he comes back to it from
  // above.
  helicopter.SetPosition({900, 0.5f, -1165});
  game.Seconds(1);
  helicopter.SetPosition({900, 4, -1135});
  // Sinks gently for 20 frames; coming down on the place has to open the preview just as the
  // landing did.
  for (int frame = 0; frame < 20; ++frame, walker.Frame()) racer.pilot.SetLever("Lift", -0.2f);
  racer.pilot.LetGo();
  racer.WaitFor(Preview);
}

TEST_F(AirRacesTest, EveryMishapHasAWayOn) {
  racer.UnlockTracks();
  auto& scene = *scene::GamePlayHandler::Instance;
  // Both kinds go through the same mishaps in one game, so each round has to end with him out of
  // the aircraft, ready to walk in again.
  for (const char* aircraft : {"units/pelican", "units/dragonfly"}) {
    SCOPED_TRACE(aircraft);
    racer.WalkIn(RacingMeetingTransport::Air);
    racer.Start(1, aircraft);
    racer.WaitFor(Racing);
    // The window loses its focus for a second in mid-race, and he must still be flying after it
    // returns.
    scene.OnApplicationFocusEvent(false);
    game.Seconds(1);
    scene.OnApplicationFocusEvent(true);
    game.Seconds(3.1);
    ExpectHeStaysUp();

    ASSERT_TRUE(racer.Race(130, 1)) << racer.pilot.Where();
    const RaceTrackPose ring = racer.Session().PlayerProgress()->Target();
    // 16 m under the ring is outside it, yet the two moves, from 20 m before to 5 m behind, cross
    // its plane and so count as a miss.
    const Vec3 through = ring.Rotation.Forward(), below = ring.Position - Vec3(0, 16, 0);
    MoveTo(below - through * 20, through);
    MoveTo(below + through * 5, through);
    EXPECT_TRUE(Shows("MissedCheckpoint"));
    // Only the sign and the first digit, so any height from +10 to +19 fits the 16 m.
    EXPECT_EQ(game.WaitForElement("RingHeight").Require<engine::Label>().Text().substr(0, 2), "+1");
    ASSERT_NE(scene.MiniMapModule->Arrow()->ActiveTarget(), nullptr);
    game.Tap("Recover");
    // Recovery sets him about 12 m before the ring that he missed, so that he can fly through it
    // from the front.
    EXPECT_LT(Vec3::Distance(racer.driver.Position(), ring.Position - through * 12), 6);
    ASSERT_TRUE(racer.Race(130, 2)) << racer.pilot.Where();

    // Far more than he can survive: the race has to go on with a living vehicle, and the next call
    // shows that it can still be flown.
    racer.Session().PlayerVehicle()->Damage()->DoDamage(100000, nullptr, false);
    game.Seconds(1.2);
    ASSERT_EQ(racer.Races().Phase(), Racing);
    EXPECT_FALSE(racer.Session().PlayerVehicle()->IsDead());
    ASSERT_TRUE(racer.Race(130, 3)) << racer.pilot.Where();
    game.Seconds(1);
    racer.Leave();
    ExpectHeStaysUp();
    // The arrow must not go on pointing at a ring after he has left the race.
    EXPECT_EQ(scene.MiniMapModule->Arrow()->ActiveTarget(), nullptr);
    racer.LeaveVehicle();
  }
}

}  // namespace

}  // namespace minigames
