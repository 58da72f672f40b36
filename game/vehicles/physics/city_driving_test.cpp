// What the real city must offer to a driver.

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/testing/driver.h"
#include "game/testing/street_watch.h"
#include "game/vehicles/physics/dynamics/stunts/stunt_detect.h"
#include "game/vehicles/physics/dynamics/surfaces/ground_surface.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"
#include "game/vehicles/physics/i_vehicle.h"
#include "game/world/city/city.h"

namespace vehicles {
namespace {

using engine::Vec3;

TEST(CityDrivingTest, EveryRampHasAClearRunUpAndLanding) {
  engine::test::TestEngine engine;
  auto city = world::City::Make(::engine::TheContent());
  int ramps = 0;
  for (const world::PlacedProp& ramp : city->Plan().props) {
    bool isBig = ramp.order.kind == "BigRamp";
    if (!isBig && ramp.order.kind != "StuntRamp") continue;
    ++ramps;
    for (float way = -60; way <= (isBig ? 85 : 50); way += 2) {
      Vec3 at = ramp.position + ::engine::Quat::Yaw(ramp.yaw).Forward() * way;
      bool isFlownOver = way > -12 && way < 20;
      EXPECT_TRUE(isFlownOver || city->IsFree({at.x, at.z}, 1.5f)) << "at " << at.x << ", " << at.z;
    }
  }
  EXPECT_GE(ramps, 12);
}

TEST(CityDrivingTest, OverTheSandAndTheRampOnTheBeach) {
  engine::test::GameRun run;
  game::test::KeepStreetsEmpty();
  game::test::Walker walker(run);
  game::test::Driver driver(run, walker);
  engine::Node& car = driver.Park("units/comet", {-146, 0, -225}, 180);
  run.Seconds(1);
  driver.PutBeside(car);
  ASSERT_TRUE(driver.GetIn(car)) << driver.Where();
  int surface = car.Require<VehicleParent>().wheels[0]->ContactPoint.surfaceType;
  EXPECT_EQ(GroundSurfaceMaster::Find(surface)->name, "Sand");

  StuntCombo& stunts = car.Require<StuntDetect>().GetStunts();
  StuntData best;
  stunts.GetStateController().OnComplete.Add([&] {
    if (stunts.GetData().Score > best.Score) best = stunts.GetData();
  });
  const scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  const int money = game.InventoryMachine->GetMoneyAmount();
  ASSERT_TRUE(driver.DriveTo({-146, -410}, 100)) << driver.Where();
  EXPECT_GT(best.Score, 80);  // 40 m and more
  const int pay = game.PaycheckHandler->GetStuntPayment(best);
  EXPECT_GT(pay, 0);
  EXPECT_EQ(game.InventoryMachine->GetMoneyAmount(), money + pay);
  EXPECT_GT(driver.Speed(), 65);
  EXPECT_NEAR(engine::DeltaAngle(180, driver.Yaw()), 0, 8);
}

// Round the stadium's grass.
TEST(CityDrivingTest, ThePlayerDrivesEveryRareKindRoundACorner) {
  engine::test::GameRun run;
  game::test::KeepStreetsEmpty();
  game::test::Walker walker(run);
  game::test::Driver driver(run, walker);
  for (const char* unit :
       {"units/wasp", "units/scooter", "units/skimmer", "units/tank", "units/bison_with_trailer"}) {
    SCOPED_TRACE(unit);
    walker.PutAt({460, 0.3f, -170}, 0);
    run.Seconds(1);
    engine::Node& vehicle = driver.Park(unit, {465, 0.15f, -162}, 90);
    run.Seconds(0.5);
    driver.PutBeside(vehicle);
    ASSERT_TRUE(driver.GetIn(vehicle)) << driver.Where();
    ASSERT_TRUE(driver.Follow({{540, -162}, {545, -140}, {460, -140}}, 40, 60)) << driver.Where();
    EXPECT_GT(vehicle.Up().y, 0.9f);
    ASSERT_TRUE(driver.GetOut()) << driver.Where();
    vehicle.Destroy();
  }
}

}  // namespace
}  // namespace vehicles
