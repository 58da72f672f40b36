// The player and what is armed, in the real city.

#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/ui/graphic.h"
#include "engine/ui/ui.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/water/water_level.h"
#include "game/testing/driver.h"
#include "game/testing/street_watch.h"
#include "game/vehicles/features/ai/helicopter_driver_brain.h"
#include "game/vehicles/features/ai/police_boat_driver_brain.h"
#include "game/vehicles/features/ai/tank_driver_brain.h"
#include "game/vehicles/features/driving/driver_settings.h"
#include "game/vehicles/features/input/vehicle_input_system.h"
#include "game/vehicles/features/warrobot/war_robot_controller.h"
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"
#include "game/vehicles/physics/boats/police_boat.h"
#include "game/vehicles/physics/vehicle_data.h"

namespace vehicles {
namespace {

using engine::Node;
using engine::Vec3;
using scene::IDamage;

// The base starts the game first, and only then are the streets emptied, so that no traffic gets
// into the line of fire.
struct QuietRun : engine::test::GameRun {
  QuietRun() { game::test::KeepStreetsEmpty(); }
};

// On Sunset Street, which runs east along z = 0.
class ArmedVehiclesTest : public testing::Test {
 protected:
  ArmedVehiclesTest() { run.Seconds(0.5); }

  // Vehicle and player face east, the way the targets stand. The vehicle gets half a second to
  // settle before he is put beside it, as a door's place is known only once it rests.
  Node& Board(const char* unit) {
    walker.PutAt({-90, 0, 0}, 90);
    Node& vehicle = driver.Park(unit, {-80, 0, 0}, 90);
    run.Seconds(0.5);
    driver.PutBeside(vehicle);
    EXPECT_TRUE(driver.GetIn(vehicle)) << driver.Where();
    return vehicle;
  }
  IDamage& CarAt(float x, float z = 0) { return driver.Park("units/pico", {x, 0, z}, 0).Require<IDamage>(); }
  // Each round counts as half a second, so 8 seconds allow at most 16 taps. It ends early once the
  // car is wrecked.
  bool WreckByTaps(IDamage& car, const char* button, double seconds) {
    for (double spent = 0; spent < seconds && !car.IsDead(); spent += 0.5) {
      run.Tap(button);
      run.Seconds(0.45);
    }
    return car.IsDead();
  }
  bool WreckByHolding(IDamage& car, double seconds) {
    driver.Hold("FireSecondary");
    bool isWrecked = run.engine.RunUntil([&] { return car.IsDead(); }, seconds);
    // The button is let go even when time runs out, or it would still fire during the next step.
    driver.LetGo();
    return isWrecked;
  }
  // This destroys the node that owns the damage, so the reference passed in must not be used
  // afterwards.
  static void TowAway(IDamage& car) { car.GetOwnerTransform()->Destroy(); }

  // A driver of the police who hunts the player while nobody else does.
  template <class Brain>
  std::shared_ptr<Brain> Seat(Node& vehicle, const char* settings) {
    // Both functions look at the fixture each time they are called, so a test can end the hunt by
    // clearing isWanted. They hold this, so the brain must not be used after the fixture is gone.
    Quarry quarry([this] { return player.GetMovingTransform(); }, [this] { return isWanted; });
    auto brain = std::make_shared<Brain>(engine::TheContent().Find<DriverSettings>(settings), quarry);
    EXPECT_TRUE(brain->EnterVehicle(&vehicle.Require<IEnterableVehicle>()));
    return brain;
  }
  // The brain is stepped from within the condition, one frame's time per call, and isDone is asked
  // after it. Without isDone the drive lasts the full time and returns false.
  bool Drive(DriverBrain& brain, double seconds, const std::function<bool()>& isDone = nullptr) {
    return run.engine.RunUntil(
        [&] {
          brain.UpdateFrame(engine::test::TestEngine::kFrame);
          return isDone && isDone();
        },
        seconds);
  }
  static Node& Make(const char* key, Vec3 ground, float yaw) {
    return engine::TheContent().Find<VehicleData>(key)->Instantiate({ground, engine::Quat::Yaw(yaw)});
  }

  // The order matters: walker and driver are built on the run, and the player is taken from the
  // walker.
  QuietRun run;
  game::test::Walker walker{run};
  game::test::Driver driver{run, walker};
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  player::PlayerHandler& player = walker.Player();
  bool isWanted = true;
};

TEST_F(ArmedVehiclesTest, TheRobotWaitsInTheParkRunsAcrossItAndJumpsOntoALedge) {
  walker.PutAt({76, 0.15f, -53}, 0);
  warrobot::WarRobotController* robot = nullptr;
  // The sphere can report several nodes, so the first one with a controller is kept and the search
  // is repeated until there is one.
  run.WaitFor("the robot", [&] {
    for (const engine::Found& found :
         engine::ThePhysics().OverlapSphere({76, 2, -50}, 2, engine::kAllLayers)) {
      if (!robot && found.node) robot = found.node->GetComponent<warrobot::WarRobotController>();
    }
    return robot != nullptr;
  });
  Node& node = robot->GetNode();
  ASSERT_TRUE(driver.GetIn(node)) << driver.Where();
  Vec3 start = node.Position();
  // This finger stays down until the release after the leap, so the robot keeps walking through
  // all that lies between.
  run.finger.Press("Walk");
  run.finger.Slide({0, 200}, 0.1);
  run.Seconds(3);
  EXPECT_NEAR(Vec3::Distance(start, node.Position()), 18, 1) << driver.Where();
  // From x = 76 to -70 are 146 m, about 24.3 seconds at 6 m/s. Three have passed, which leaves
  // some 21.3 of the 23 allowed.
  EXPECT_TRUE(run.engine.RunUntil([&] { return node.Position().x < -70; }, 23)) << driver.Where();

  // The stomp holds him, whatever the stick says.
  engine::test::Finger other(run.engine, 2);
  other.Tap("Stomp");
  const Vec3 stomped = node.Position();
  run.Seconds(1);
  EXPECT_LT(Vec3::Distance(stomped, node.Position()), 0.1f);
  run.Seconds(0.4);
  EXPECT_GT(Vec3::Distance(stomped, node.Position()), 0.5f);

  Node& ledge = Node::Create("Ledge");
  ledge.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerImportantBuildings);
  // The top lies at 1.15 + 1 = 2.15 m, 2 m above the park's ground at 0.15. The near edge is 10 -
  // 6 = 4 m ahead of the robot, to the west.
  ledge.SetPosition(node.Position().Flat() + Vec3(-10, 1.15f, 0));
  ledge.AddComponent<engine::BoxCollider>(Vec3(12, 2, 12));
  run.Seconds(0.1);
  other.Tap("Leap");
  run.Seconds(1.2);
  run.finger.Release();
  run.Seconds(1);
  EXPECT_NEAR(node.Position().y, start.y + 2, 0.15f) << driver.Where();

  engine::Vec2 screen = engine::TheUi().ScreenSize();
  // A slide that starts away from the buttons turns the view. The tower gets a second to follow
  // it, and then must agree with the player's own direction to within 2 degrees.
  run.finger.Press(engine::Vec2(screen.x * 0.5f, screen.y * 0.7f));
  run.finger.Slide({200, 0}, 0.4);
  run.finger.Release();
  run.Seconds(1);
  EXPECT_NEAR(Vec3::Angle(robot->GetMovingTransform()->Forward(), -Vec3::Right()), 54, 8);
  EXPECT_LT(Vec3::Angle(robot->GetMovingTransform()->Forward(), player.GetDirection().Flat()), 2);

  run.Tap("Exit");
  run.Seconds(2);
  EXPECT_TRUE(player.IsWalker());
  EXPECT_EQ(player.GetHealth(), 100);
  EXPECT_GT(node.Up().y, 0.98f);
}

TEST_F(ArmedVehiclesTest, EachWeaponOfTheRobotWrecksACar) {
  Node& robot = Board("units/ironpal");
  // The targets stand 30, 25 and 3 m ahead, the last within reach of the stomp. Each is towed away
  // before the next one comes, so that no shot is spent on a wreck.
  IDamage& far = CarAt(-50);
  EXPECT_TRUE(WreckByTaps(far, "FirePrimary", 8)) << far.GetHealth();
  EXPECT_EQ(far.GetLastAttacker(), player.GetAttacker());
  TowAway(far);
  IDamage& next = CarAt(-55, 2);
  EXPECT_TRUE(WreckByHolding(next, 8)) << next.GetHealth();
  TowAway(next);
  IDamage& near = CarAt(-77);
  EXPECT_TRUE(WreckByTaps(near, "Stomp", 2)) << near.GetHealth();
  // Its own blasts, the stomp at its feet included, must cost the robot less than a tenth of its
  // health.
  EXPECT_GT(robot.Require<IDamage>().GetHealthPercent(), 0.9f);
}

TEST_F(ArmedVehiclesTest, AShadeOverTheButtonRunsOutWhileTheWeaponReloads) {
  Board("units/ironpal");
  auto shade = [&](const char* button) {
    return run.WaitForElement(button).Find("Reload")->Require<engine::Image>().fill;
  };
  run.Tap("Stomp");
  run.Seconds(2);
  float third = shade("Stomp");
  // If the shade shrinks evenly, 1 - 2 / T between 0.5 and 0.75 means a reload time T of 4 to 8
  // seconds. The last check, over 6.6 seconds after the stomp, narrows it further.
  EXPECT_GT(third, 0.5f);
  EXPECT_LT(third, 0.75f);
  run.Tap("FirePrimary");
  run.Tap("FirePrimary");
  run.Seconds(0.1);
  EXPECT_GT(shade("FirePrimary"), 0.1f) << "both launchers are empty";
  run.Seconds(4.5);
  EXPECT_EQ(shade("Stomp") + shade("FirePrimary"), 0);
}

TEST_F(ArmedVehiclesTest, TheGunsOfOffRoaderAndTankFindTheirTargets) {
  Board("units/marauder");
  // The targets stand 4 m to either side of the axis, so a gun that only fired straight ahead
  // would miss them.
  IDamage& first = CarAt(-55, 4);
  EXPECT_TRUE(WreckByHolding(first, 14)) << first.GetHealth();
  TowAway(first);
  IDamage& second = CarAt(-50, -4);
  run.Seconds(1);
  WreckByTaps(second, "FirePrimary", 1.5);
  EXPECT_LT(second.GetHealth(), 850);
  TowAway(second);
  // The node is fetched while he still sits in the vehicle. It has to go because the tank is
  // parked on the same spot.
  Node& offRoader = *driver.Vehicle()->GetTransform();
  ASSERT_TRUE(driver.GetOut());
  offRoader.Destroy();

  Board("units/tank");
  IDamage& third = CarAt(-55, -4);
  run.Seconds(1);
  WreckByTaps(third, "FirePrimary", 1.5);
  EXPECT_LT(third.GetHealth(), 850);
}

TEST_F(ArmedVehiclesTest, ATankDrivesUpAndFiresButNotThroughAHouse) {
  walker.PutAt({0, 0, 3}, 270);
  // The house covers x from -7 to -5 and z from -1 to 7. Seen from a tank at (-32, -3), the line
  // to the player crosses x = -6 at about z = 1.9, so the house blocks it.
  Node& house = Node::Create("House");
  house.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerImportantBuildings);
  house.SetPosition({-6, 4, 3});
  house.AddComponent<engine::BoxCollider>(Vec3(2, 8, 8));
  Node& tank = Make("vehicles/tank", {-80, 0, -3}, 90);
  auto& turret = tank.Require<TankTurret>();
  auto brain = Seat<TankDriverBrain>(tank, "drivers/police_tank");
  brain->Init(turret, game.DamageHandler, game.EffectsHandler);
  brain->SetWaypoints({{-60, 0, -3}, {-40, 0, -3}, {-15, 0, -3}}, false, true);
  int shots = 0;
  turret.Weapon.onFire.Add([&] { ++shots; });
  auto distance = [&] { return Vec3::Distance(tank.Position(), walker.Feet()); };

  ASSERT_TRUE(Drive(*brain, 30, [&] { return distance() < 32; }));
  // At 32 m the tank is within the default MaxShotDistance of 40, so it is the house that keeps it
  // from firing.
  EXPECT_EQ(shots, 0);
  house.Destroy();
  EXPECT_TRUE(Drive(*brain, 8, [&] { return player.GetHealth() < 100; }));
  Drive(*brain, 2);
  EXPECT_LT(brain->GetVehicle()->GetSpeed(), 2);
  EXPECT_GT(distance(), 12);

  // Nothing but the quarry's answer changes here, so the silence that follows comes from that and
  // not from distance or cover.
  isWanted = false;
  shots = 0;
  Drive(*brain, 4);
  EXPECT_EQ(shots, 0);
}

TEST_F(ArmedVehiclesTest, AHelicopterClimbsHoversOverHimAndHitsHim) {
  walker.PutAt({-145, 0, -90}, 0);
  Node& helicopter = Make("vehicles/police_helicopter", {-145, 0, -125}, 90);
  auto brain = Seat<HelicopterDriverBrain>(helicopter, "drivers/helicopter");
  brain->Init(helicopter.Require<PoliceHelicopter>(), game.DamageHandler, game.EffectsHandler);
  brain->SetWaypoints({walker.Feet()}, false, false);
  int lost = 0;
  // Each frame's loss is added up and healed at once, so he survives and the count goes on. It
  // returns false to keep Drive running.
  auto heal = [&] {
    lost += 100 - player.GetHealth();
    player.SetHealthPercent(1);
    return false;
  };
  // The climb from the ground is left out of the heights, or the lowest would be close to 0.
  Drive(*brain, 6, heal);
  float lowest = 100, highest = 0;
  Drive(*brain, 20, [&] {
    float height = helicopter.Position().y - player.GetMovingTransform()->Position().y;
    lowest = std::min(lowest, height), highest = std::max(highest, height);
    return heal();
  });
  EXPECT_GT(lowest, 8);
  EXPECT_LT(highest, 16);
  EXPECT_GT(lost, 0);
  EXPECT_LT(lost, 100);
}

TEST_F(ArmedVehiclesTest, TheShotsOfThePoliceHelicopterLeaveACarWhereItStands) {
  Node& car = Board("units/marlin");
  const Vec3 parked = car.Position();
  Node& helicopter = Make("vehicles/police_helicopter", {-80, 0, -35}, 90);
  auto brain = Seat<HelicopterDriverBrain>(helicopter, "drivers/helicopter");
  brain->Init(helicopter.Require<PoliceHelicopter>(), game.DamageHandler, game.EffectsHandler);
  brain->SetWaypoints({parked}, false, false);
  Drive(*brain, 20);
  // The first check shows that shots did hit the car, without which its standing still would prove
  // nothing.
  EXPECT_LT(car.Require<IDamage>().GetHealthPercent(), 0.99f);
  EXPECT_LT(Vec3::Distance(car.Position(), parked), 0.1f);
}

TEST_F(ArmedVehiclesTest, TheRocketsOfTheArmyHelicopterFindACarBelow) {
  Node& helicopter = Board("units/army_helicopter");
  IDamage& car = CarAt(-25, -4);
  run.Drag("Lift", {0, 100});
  // He fires only from above 18 m, so the rockets must find a target well below the helicopter.
  run.WaitFor("the climb", [&] { return helicopter.Position().y > 18; });
  WreckByTaps(car, "FirePrimary", 2);
  EXPECT_LT(car.GetHealth(), 750);
}

TEST_F(ArmedVehiclesTest, APoliceBoatStopsBroadsideAndItsDriverLeaves) {
  const float sea = scene::WaterLevel::SurfaceHeight();
  walker.PutAt({-260, sea - 1, 130}, 0);
  Node& boat = Make("vehicles/police_boat", {-340, sea, 130}, 90);
  auto brain = Seat<PoliceBoatDriverBrain>(boat, "drivers/police_boat");
  brain->Init(&boat.Require<PoliceBoat>(), [] { return true; });
  brain->SetWaypoints({{-300, sea, 130}, {-260, sea, 130}}, false, true);
  // The drive ends when the driver has left the boat, and the checks then look at how he left it.
  ASSERT_TRUE(Drive(*brain, 30, [&] { return !brain->HasVehicle(); }));
  Vec3 swimmer = player.GetMovingTransform()->Position();
  EXPECT_LT(Vec3::Distance(boat.Position(), swimmer), 26);
  EXPECT_LT(boat.Require<IVehicle>().GetSpeed(), 3.5f);
  EXPECT_TRUE(boat.Require<PoliceBoat>().HasLineOfFire(swimmer));
  // The boat starts with its bow straight at the swimmer, both on z = 130, so it must have turned
  // to get this angle.
  EXPECT_GT(Vec3::Angle(boat.Forward(), (swimmer - boat.Position()).Flat()), 30);
}

}  // namespace
}  // namespace vehicles
