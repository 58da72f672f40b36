// Real cars with drivers of their own, on a plain with a car that nobody moves.

#include "game/npc/traffic/rules/way_round.h"

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "game/npc/traffic/rules/draw_aside.h"
#include "game/npc/traffic/rules/police_lines.h"
#include "game/npc/traffic/rules/right_of_way.h"
#include "game/npc/traffic/rules/turn_round.h"
#include "game/testing/vehicles/car_trial.h"
#include "game/vehicles/features/ai/traffic_car_driver_brain.h"
#include "game/vehicles/features/driving/driver_settings.h"
#include "game/vehicles/physics/traffic_observation_provider.h"

namespace npc {
namespace {

using engine::Vec3;

struct WayRoundTest : testing::Test {
  static constexpr Vec3 kMiddle{200, 0, 200};  // of a road that leads along z
  static constexpr float kLane = 2.5f;         // m beside it

  static Vec3 At(float x, float z) { return kMiddle + Vec3(x, 0, z); }
  static Vec3 PlaceOf(const vehicles::MortavinCar& car) { return car.GetNode().Position() - kMiddle; }
  vehicles::MortavinCar& Send(bool north) {
    const float way = north ? 1.0f : -1.0f, x = kLane * way;
    vehicles::MortavinCar& car = trial.AddCar("marlin", At(x, -60 * way), north ? 0 : 180);
    car.Simulation()->ObservationProvider = &provider;
    auto& brain = brains.emplace_back(std::make_shared<WayRound::Driver>(
        engine::TheContent().Find<vehicles::DriverSettings>("drivers/traffic")));
    EXPECT_TRUE(brain->EnterVehicle(car.GetNode().GetComponent<vehicles::IEnterableVehicle>()));
    brain->SetWaypoints({At(x, -60 * way), At(x, 0), At(x, 200 * way)}, false, false);
    drivers.push_back(brain.get());
    return car;
  }
  WayRound::Thing Leave(float x, float z, float yaw) {
    const vehicles::MortavinCar& car = trial.AddCar("marlin", At(x, z), yaw);
    const engine::Node& node = car.GetNode();
    return {.id = node.ObjectId(), .box = {node.Position(), {1, 0.8f, 2.3f}, node.Forward()}};
  }
  float SecondsUntil(const std::function<bool()>& condition, float seconds) {
    return trial.RunUntil(
        [&] {
          if (std::exchange(frames, (frames + 1) % 5) == 0) {
            policeLines.Update(drivers, sirens);
            rightOfWay.Update(drivers, sirens);
            drawAside.Update(drivers, sirens);
            wayRound.Update(drivers, things);
          }
          for (auto* driver : drivers) driver->UpdateFrame(0.02f);
          return condition();
        },
        seconds);
  }
  bool AllGlide() const { return std::ranges::all_of(drivers, &WayRound::Driver::IsUsingTraffic); }

  vehicles::TrafficObservationProvider provider;
  vehicles::test::CarTrial trial{"bison"};
  PoliceLines policeLines;
  std::vector<Siren> sirens;
  RightOfWay rightOfWay;
  DrawAside drawAside;
  WayRound wayRound;
  std::vector<WayRound::Thing> things;
  int frames = 0;
  std::vector<std::shared_ptr<WayRound::Driver>> brains;
  std::vector<WayRound::Driver*> drivers;
};

struct LeftCarTest : WayRoundTest, testing::WithParamInterface<std::pair<float, bool>> {};

TEST_P(LeftCarTest, ALeftCarIsPassedInTurnsWithoutLeavingTraffic) {
  const auto [yaw, isOneInEachLane] = GetParam();
  things = {Leave(kLane, 0, yaw)};
  if (isOneInEachLane) things.push_back(Leave(-kLane, 12, yaw));
  const vehicles::MortavinCar &north = Send(true), &south = Send(false);
  ASSERT_LT(SecondsUntil([&] { return AllGlide(); }, 5), 4);
  float between = 1e9f;
  auto bothAreThrough = [&] {
    between = std::min(between, Vec3::Distance(PlaceOf(north), PlaceOf(south)));
    return PlaceOf(north).z > 30 && PlaceOf(south).z < -30;
  };
  SecondsUntil([&] { return bothAreThrough() || !AllGlide(); }, 40);
  EXPECT_TRUE(AllGlide() && bothAreThrough());
  EXPECT_NEAR(PlaceOf(north).x, kLane, 0.3f) << "back in his lane";
  EXPECT_GT(between, 2.5f);
}
// Along the lane, across it, and one for each of them.
INSTANTIATE_TEST_SUITE_P(, LeftCarTest,
                         testing::Values(std::pair(0.0f, false), std::pair(90.0f, false),
                                         std::pair(0.0f, true)));

TEST_F(WayRoundTest, BackInHisLaneHeDrivesOnAsFastAsEver) {
  things = {Leave(kLane, 0, 0)};
  const vehicles::MortavinCar& car = Send(true);
  WayRound::Driver& driver = *drivers.back();
  driver.SetWaypoints({At(kLane, -60), At(kLane, 0), At(kLane, 26)}, false, false);
  // He is told of the rest while he swings out.
  driver.NextPathRequested.Add([](WayRound::Driver& self) {
    vehicles::TrafficPathRequest request;
    ASSERT_TRUE(self.TryBeginNextPath(request));
    using Path = std::vector<Vec3>;
    EXPECT_TRUE(
        self.TryAcceptNextPath(request, std::make_shared<const Path>(Path{At(kLane, 26), At(kLane, 200)})));
  });
  SecondsUntil([&] { return PlaceOf(car).z > 36; }, 30);
  EXPECT_GT(driver.Motion().Speed(), 8);
}

TEST_F(WayRoundTest, NobodyIsLetThroughWhenTheLeftCarIsGone) {
  // Somebody who comes along the other lane for ever keeps him waiting behind it.
  things = {Leave(kLane, 0, 0),
            {.id = 1, .box = {At(-kLane, 40), {1, 0.8f, 2.3f}, -Vec3::Forward()}, .velocity = {0, 0, -10}}};
  const vehicles::MortavinCar& north = Send(true);
  SecondsUntil([] { return false; }, 12);
  ASSERT_LT(PlaceOf(north).z, -5) << "he waits";
  things.clear();
  const vehicles::MortavinCar& south = Send(false);
  EXPECT_LT(SecondsUntil([&] { return PlaceOf(south).z < -30; }, 30), 20);
}

TEST_F(WayRoundTest, WhereASirenStandsHeWaitsAtADistanceForAsLongAsItDoes) {
  things = {Leave(kLane, 0, 0)};
  sirens = {{.id = things[0].id, .place = things[0].box.Center}};
  const vehicles::MortavinCar& car = Send(true);
  EXPECT_GT(SecondsUntil([&] { return PlaceOf(car).z > -12; }, 50),
            49);  // longer than he has patience for others
  EXPECT_GT(PlaceOf(car).z, -30);
  EXPECT_TRUE(AllGlide());
  sirens.clear();
  EXPECT_LT(SecondsUntil([&] { return PlaceOf(car).z > 10; }, 30), 20);
}

TEST_F(WayRoundTest, BeforeAClosedStreetHeTurnsRoundWhereThereIsRoom) {
  sirens = {{.id = 1, .place = At(kLane, 0)}};
  const vehicles::MortavinCar& car = Send(true);
  WayRound::Driver& driver = *drivers.back();
  SecondsUntil([&] { return driver.StandingTime() > 3; }, 30);
  const float z = PlaceOf(car).z;
  const std::vector<Vec3> back = {At(-kLane, z), At(-kLane, z - 30), At(-kLane, -300)};
  const std::vector<Vec3> way = FindTurnRound(driver, back);
  ASSERT_TRUE(driver.TryTakeDetour(std::make_shared<const std::vector<Vec3>>(way)));
  EXPECT_LT(SecondsUntil([&] { return PlaceOf(car).z < z - 40; }, 20), 15);
  EXPECT_TRUE(AllGlide());
  EXPECT_NEAR(PlaceOf(car).x, -kLane, 0.3f);
}

TEST_F(WayRoundTest, WhoHasNoRoomToTurnRoundBacksOffFirst) {
  sirens = {{.id = 1, .place = At(kLane, 0)}};
  const vehicles::MortavinCar& car = Send(true);
  WayRound::Driver& driver = *drivers.back();
  SecondsUntil([&] { return driver.StandingTime() > 3; }, 30);
  const float z = PlaceOf(car).z;
  Leave(-5, z + 3, 0);
  trial.Run(0.1f);
  const std::vector<Vec3> back = {At(-kLane, z), At(-kLane, z - 30), At(-kLane, -300)};
  EXPECT_TRUE(FindTurnRound(driver, back).empty());
  driver.BackOff();
  SecondsUntil([&] { return driver.HasBackedOff(); }, 10);
  EXPECT_LT(PlaceOf(car).z, z - 5);
  EXPECT_NEAR(PlaceOf(car).x, kLane, 0.3f);
  ASSERT_TRUE(driver.TryTakeDetour(std::make_shared<const std::vector<Vec3>>(FindTurnRound(driver, back))));
  EXPECT_LT(SecondsUntil([&] { return PlaceOf(car).z < z - 50; }, 30), 25);
}

TEST_F(WayRoundTest, WhereNothingMovesHeSoonStopsHonking) {
  Leave(kLane, 0, 90);
  Send(true);
  WayRound::Driver& driver = *drivers.back();
  int honks = 0;
  driver.Input.ActivateHorn.Add([&] { ++honks; });
  SecondsUntil([&] { return driver.StandingTime() > 3; }, 30);
  driver.HoldBackAt(driver.Motion().Position);
  driver.SetOutlook({.ToPerson = 2});
  for (float seconds = 0; seconds < 100; seconds += 0.02f) driver.UpdateFrame(0.02f);
  EXPECT_GT(honks, 2);
  EXPECT_LT(honks, 10);
}

TEST_F(WayRoundTest, ForASirenHeDrawsToTheSideUntilItHasPassed) {
  for (const float way : {1.0f, -1.0f}) {  // behind him, and towards him
    const vehicles::MortavinCar& car = Send(true);
    WayRound::Driver& driver = *drivers.back();
    SecondsUntil([&] { return driver.IsUsingTraffic() && driver.Motion().Speed() > 8; }, 10);
    sirens = {{.id = 1,
               .place = car.GetNode().Position() - Vec3(kLane, 0, way * 60),
               .velocity = {0, 0, way * 16}}};
    float aside = 0, slowest = 99;
    SecondsUntil(
        [&] {
          sirens[0].place += sirens[0].velocity * 0.02f;
          aside = std::max(aside, PlaceOf(car).x - kLane),
          slowest = std::min(slowest, driver.Motion().Speed());
          return (sirens[0].place - car.GetNode().Position()).z * way > 10;
        },
        15);
    EXPECT_GT(aside, 1.5f) << way;
    EXPECT_LT(slowest, 5) << way;
    sirens.clear();
    EXPECT_LT(SecondsUntil([&] { return PlaceOf(car).x < kLane + 0.1f; }, 15), 12) << way;
    drivers.clear();
  }
}

TEST_F(WayRoundTest, ForSeveralSirensHeDrawsNoFurtherToTheSide) {
  for (const float gap : {10.0f, 40.0f, 85.0f}) {  // m between them
    const vehicles::MortavinCar& car = Send(true);
    WayRound::Driver& driver = *drivers.back();
    SecondsUntil([&] { return driver.IsUsingTraffic() && driver.Motion().Speed() > 8; }, 10);
    for (int i = 0; i < 4; ++i) {
      const Vec3 behind(kLane, 0, 50 + gap * float(i));
      sirens.push_back({.id = i + 1, .place = car.GetNode().Position() - behind, .velocity = {0, 0, 16}});
    }
    float aside = 0;
    SecondsUntil(
        [&] {
          for (Siren& siren : sirens) siren.place += siren.velocity * 0.02f;
          aside = std::max(aside, PlaceOf(car).x - kLane);
          return sirens.back().place.z > car.GetNode().Position().z + 10;
        },
        40);
    EXPECT_GT(aside, 1.5f) << gap;
    EXPECT_LT(aside, 2.2f) << gap << ": he is on the pavement";
    sirens.clear();
    drivers.clear();
  }
}

}  // namespace
}  // namespace npc
