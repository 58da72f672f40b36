// What the real city must offer to a driver.

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/scene/node.h"
#include "engine/scene/scene.h"
#include "engine/testing/test_engine.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/testing/driver.h"
#include "game/testing/street_watch.h"
#include "game/testing/vehicles/handling_trial.h"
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

// The player in a saloon, with his thumbs on the controls of the city.
class CityHandlingTest : public testing::Test, public test::HandlingTrial {
 protected:
  using HandlingTrial::Run;
  CityHandlingTest() {
    scene::GamePlayHandler::Instance->InventoryMachine->AddItem(
        engine::TheContent().Find<state::ItemObject>("items/zone_airport"), 1);
  }
  void StartAt(engine::Vec2 at, float yaw) {
    LetGo();
    driver.LetGo();
    if (driver.Vehicle()) {
      engine::Node& old = Root();
      ASSERT_TRUE(driver.GetOut()) << driver.Where();
      old.Destroy();
    }
    while (engine::Node* slab = engine::TheScenes().Active().Find("Ramp")) slab->Destroy(), walker.Frame();
    const Vec3 ground(at.x, walker.City().GroundHeight(at), at.y);
    walker.PutAt(ground + engine::Quat::Yaw(yaw) * Vec3(-3, 0.2f, 0), yaw);
    run.Seconds(0.5);
    engine::Node& car = driver.Park("units/marlin", ground, yaw);
    run.Seconds(0.5);
    driver.PutBeside(car);
    ASSERT_TRUE(driver.GetIn(car)) << driver.Where();
    Begin(run.engine, car, ground.y, 0.02f);
  }
  void StartOnRunway() { StartAt({810, -1434}, 90); }

  void SetPedal(float pedal) override { _pedal = pedal; }
  void SetSteering(float steering) override { _steering = steering; }
  void SetHandBrake(bool isPulled) override { _isHandBrakePulled = isPulled; }
  void SetNitro(bool isPressed) override { _isNitroPressed = isPressed; }
  void BeforeStep() override {
    driver.Pedal(_pedal >= 0.5f ? "Gas" : _pedal < 0 ? "Reverse" : nullptr);
    driver.Hold(_isHandBrakePulled ? "HandBrake" : _isNitroPressed ? "Nitro" : nullptr);
    driver.Steer(_steering);
  }

  struct QuietRun : engine::test::GameRun {
    QuietRun() { game::test::KeepStreetsEmpty(); }
  } run;
  game::test::Walker walker{run};
  game::test::Driver driver{run, walker};

 private:
  float _pedal = 0, _steering = 0;
  bool _isHandBrakePulled = false, _isNitroPressed = false;
};

// The runway is too narrow for whole circles.
TEST_F(CityHandlingTest, ItCirclesAndDriftsAsOnTheProvingGround) {
  StartOnRunway();
  EXPECT_NEAR(FullLock(50, 3).radius, 15.5f, 1.5f);
  StartOnRunway();
  const Circle fast = FullLock(100, 2);
  EXPECT_NEAR(fast.radius, 57.5f, 7.5f);
  EXPECT_NEAR(fast.lean, 2, 2);
  StartOnRunway();
  EXPECT_LT(FullLock(0, 2).slide, 10);
  StartOnRunway();
  EXPECT_EQ(CountStunts([&] { EXPECT_NEAR(HandBrakeTurn(80), 102.5f, 12.5f); }), 1);
}

TEST_F(CityHandlingTest, ItTakesKerbsAndRampsAsOnTheProvingGround) {
  constexpr Vec3 kKerb(1005, 0, -1208);  // between two lamps, with a lawn behind it
  for (float speed : {10.0f, 50.0f, 100.0f}) {
    for (float yaw : {180.0f, 110.0f}) {
      StartAt({760, -1202}, 90);
      Cruise(speed);
      if (speed < 100) CarryTo(kKerb + Vec3(-130, 0, 6), 90), Run(1, [&] { HoldSpeed(speed); });
      CarryTo(kKerb - engine::Quat::Yaw(yaw).Forward() * 9, yaw);
      const Jolt jolt = OverWhatIsAhead(speed, 17);
      EXPECT_GT(Root().Position().y, 0.58f);
      EXPECT_TRUE(jolt.speedLost < 3 && jolt.turned < 1)
          << speed << " km/h, " << yaw << ": " << jolt.speedLost << ", " << jolt.turned;
    }
  }
  StartOnRunway();
  EXPECT_LT(SecondsOffItsRoof(), 2);
  StartOnRunway();
  const Jump jump = OverRamp(80, 8, 2);
  EXPECT_NEAR(jump.length, 28.5f, 3.5f);
  EXPECT_GT(jump.landingSpeed, 70);
  EXPECT_NEAR(jump.turned, 0, 3);
  StartOnRunway();
  EXPECT_GE(CountStunts([&] { OverRamp(110, 14, 5, 1), SetPedal(0), Run(3); }), 2);
}

TEST(CityDrivingTest, OverTheSandAndTheRampOnTheBeach) {
  engine::test::GameRun run;
  game::test::KeepStreetsEmpty();
  game::test::Walker walker(run);
  game::test::Driver driver(run, walker);
  for (float x : {-146.0f, -145.9f, -146.3f}) {
    SCOPED_TRACE(x);
    walker.PutAt({-142, 0, -225}, 180);  // there is no ground so far from home until he comes
    run.Seconds(1);
    engine::Node& car = driver.Park("units/comet", {x, 0, -225}, 180);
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
    ASSERT_TRUE(driver.DriveTo({x, -410}, 100)) << driver.Where();
    EXPECT_GT(best.Score, 80);  // 40 m and more
    const int pay = game.PaycheckHandler->GetStuntPayment(best);
    EXPECT_GT(pay, 0);
    EXPECT_EQ(game.InventoryMachine->GetMoneyAmount(), money + pay);
    EXPECT_GT(driver.Speed(), 65);
    EXPECT_NEAR(engine::DeltaAngle(180, driver.Yaw()), 0, 8);
    driver.GetOut();
  }
}

// Round the stadium's grass.
TEST(CityDrivingTest, ThePlayerDrivesEveryRareKindRoundACorner) {
  engine::test::GameRun run;
  game::test::KeepStreetsEmpty();
  game::test::Walker walker(run);
  game::test::Driver driver(run, walker);
  for (const char* unit :
       {"units/buggy", "units/wasp", "units/scooter", "units/skimmer", "units/tank",
        "units/bison_with_trailer", "units/marauder", "units/swat_van", "units/lorry", "units/police_van"}) {
    SCOPED_TRACE(unit);
    walker.PutAt({460, 0.3f, -170}, 0);
    run.Seconds(1);
    engine::Node& vehicle = driver.Park(unit, {465, 0.15f, -162}, 90);
    run.Seconds(0.5);
    driver.PutBeside(vehicle);
    ASSERT_TRUE(driver.GetIn(vehicle)) << driver.Where();
    ASSERT_TRUE(driver.Follow({{540, -162}, {545, -140}, {460, -140}, {462, -162}, {500, -162}}, 40, 60, 7))
        << driver.Where();
    EXPECT_GT(vehicle.Up().y, 0.9f);
    ASSERT_TRUE(driver.GetOut()) << driver.Where();
    vehicle.Destroy();
  }
}

}  // namespace
}  // namespace vehicles
