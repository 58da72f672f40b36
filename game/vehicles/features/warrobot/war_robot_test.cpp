/*
 * Plays one robot through simulated time and measures from outside how far, fast and high it gets.
 * The tests steer by writing the static fields of VehicleInputSystem and then let the engine run,
 * since nothing moves between two calls. These fields outlive a test, so the fixture resets them
 * at its end. Heights are taken at the soles, through Feet.
 */
#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/testing/test_engine.h"
#include "game/player/rigs/rig_universal.h"
#include "game/scene/damage/i_damage.h"
#include "game/vehicles/features/input/player_vehicle_input.h"
#include "game/vehicles/features/input/vehicle_input_system.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"
#include "game/vehicles/features/warrobot/robot_animator.h"
#include "game/vehicles/features/warrobot/war_robot_controller.h"
#include "game/vehicles/physics/vehicle_data.h"
#include "game/vehicles/physics/vehicle_world.h"

namespace vehicles::warrobot {
namespace {

using engine::Node;
using engine::Quat;
using engine::Vec3;
using Hub = VehicleInputSystem;

// It stands at the origin of a plain and faces north, with a driver.
class WarRobotTest : public testing::Test {
 protected:
  // The members are built before this body runs, so the robot exists before the ground does. The
  // block's top lies at -1 + 2 / 2 = 0, and the half second lets the robot settle before anything
  // is measured.
  WarRobotTest() {
    core::TagsLayers::ApplyTo(engine::ThePhysics());
    Hub::Init();
    Block({0, -1, 0}, {400, 2, 400});
    robot.SetInput(&input);
    engine.Seconds(0.5);
  }
  ~WarRobotTest() override { Hub::ResetInput(); }

  static Node& Make(const char* key, Vec3 ground, float yaw = 0) {
    return engine::TheContent().Find<VehicleData>(key)->Instantiate({ground, Quat::Yaw(yaw)});
  }
  static void Block(Vec3 center, Vec3 size, const Quat& rotation = {}) {
    Node& node = Node::Create("Block");
    node.layer = core::TagsLayers::LayerIndex("Ground");
    node.SetPose(center, rotation);
    node.AddComponent<engine::BoxCollider>(size);
  }
  Vec3 Feet() const { return node.Position() - Vec3::Up() * 2.25f; }
  // The first 0.2 seconds let it reach its pace. The flat distance over exactly one second is then
  // its speed in m/s, without any rise or fall.
  float Speed() {
    engine.Seconds(0.2);
    Vec3 start = Feet();
    engine.Seconds(1);
    return (Feet() - start).Flat().Length();
  }
  // A jump answers a press, not a held button, so the button is down for one frame and up for
  // another. Without the second frame, the next call would not count as a new press.
  void Jump() {
    Hub::Braking = true;
    engine.Frames(1);
    Hub::Braking = false;
    engine.Frames(1);
  }
  // The comma makes the condition false each time, so the run lasts the whole time and only notes
  // the peak.
  float HighestWithin(float seconds) {
    float highest = Feet().y;
    engine.RunUntil([&] { return highest = std::max(highest, Feet().y), false; }, seconds);
    return highest;
  }

  // The engine comes first because the members below create their nodes in it.
  engine::test::TestEngine engine;
  PlayerVehicleInput& input = Node::Create("Driver").AddComponent<PlayerVehicleInput>();
  Node& node = Make("vehicles/ironpal", {});
  WarRobotController& robot = node.Require<WarRobotController>();
  scene::IDamage& health = node.Require<scene::IDamage>();
};

TEST_F(WarRobotTest, ItsDriverSitsInItsBellyAndGetsOutBesideIt) {
  EXPECT_NEAR(node.Require<player::RigUniversal>().pivot->Position().y - Feet().y, 2.45f, 0.05f);
  EXPECT_LT(node.Require<VehicleEnterableView>().GetExitPosition().y - Feet().y, 1.2f);
}

TEST_F(WarRobotTest, ItsSpeedFollowsStickLaserAndHealth) {
  struct Case {
    engine::Vec2 stick;
    bool laser;
    float health, speed;
  };
  // The stick's length is capped: (0.9, 0.9) is 1.27 long and still gives 6 m/s. Health slows it
  // only below a share of 0.4, in proportion but to no less than half: 0.3 / 0.4 * 6 = 4.5, while
  // 0.1 / 0.4 * 6 = 1.5 is raised to 3.
  for (const Case& c :
       {Case{{0, 0.5f}, false, 1, 3.5f}, Case{{0.9f, 0.9f}, false, 1, 6}, Case{{0, 1}, true, 1, 3.5f},
        Case{{0, -1}, false, 0.4f, 6}, Case{{0, 1}, false, 0.3f, 4.5f}, Case{{-1, 0}, false, 0.1f, 3}}) {
    Hub::Horizontal = c.stick.x, Hub::Vertical = c.stick.y, Hub::SecondaryFire = c.laser;
    health.ResetHealth();
    health.DoDamage(int(std::lround(float(health.GetMaxHealth()) * (1 - c.health))), nullptr, false);
    EXPECT_NEAR(Speed(), c.speed, 0.05f) << c.health;
    EXPECT_NEAR(robot.GetSpeed(), c.speed * 2.7f, 0.1f);
    EXPECT_NEAR(Feet().y, 0, 0.1f);
  }

  // The stick is still pushed from the last case, so standing still after the repair shows that it
  // has no driver, not that nobody steers.
  health.DoDamage(health.GetHealth(), nullptr, false);
  EXPECT_FALSE(robot.GetRigidBody()->IsKinematic());
  health.ResetHealth();
  EXPECT_LT(Speed(), 0.2f) << "repaired, it waits for the next entry";
  robot.SetInput(&input);
  EXPECT_NEAR(Speed(), 6, 0.05f);
}

TEST_F(WarRobotTest, ItWalksWhereItsTowerLooksAndIsHeard) {
  int steps = 0, servoStarts = 0, servoStops = 0;
  node.GetFirstBelow<RobotAnimator>()->onFootstepAnimationEvent.Add([&](Vec3 foot) {
    ++steps;
    EXPECT_NEAR(foot.y, 0, 0.2f);
  });
  robot.defaultMovement.onRotateStart.Add([&] { ++servoStarts; });
  robot.defaultMovement.onRotateStop.Add([&] { ++servoStops; });
  Hub::CameraDeltaY = -6;  // 0.9 degrees a frame
  // A hundred frames turn the view by 90 degrees, from north (+z) to east (+x). The second after
  // them lets the tower catch up and the servo stop.
  engine.Frames(100);
  Hub::CameraDeltaY = 0;
  engine.Seconds(1);
  EXPECT_GT(robot.GetMovingTransform()->Forward().x, 0.99f);
  EXPECT_EQ(std::tuple(steps, servoStarts, servoStops), std::tuple(0, 1, 1));

  Hub::Vertical = 1;
  engine.Seconds(4);
  // Four seconds at 6 m/s are 24 m, and ten steps make 2.4 m each.
  EXPECT_NEAR(Feet().x, 24, 0.5f);
  EXPECT_NEAR(steps, 10, 1);

  // The stick stays forward while kStompTime, 1.1 seconds, holds it: after 1.08 it has not moved
  // at all, after 1.18 it walks again.
  robot.OnAeoFire();
  Vec3 stood = Feet();
  engine.Seconds(1.08);
  EXPECT_EQ(Feet(), stood);
  engine.Seconds(0.1);
  EXPECT_GT(Feet().x, stood.x);
}

TEST_F(WarRobotTest, ItJumpsOnceMoreInTheAirAndComesBackFromARoof) {
  std::vector<float> falls;
  robot.collisions.onFall.Add([&](float metres) { falls.push_back(metres); });
  Jump();
  EXPECT_NEAR(HighestWithin(1.5f), 2.5f, 0.25f);
  ASSERT_EQ(falls.size(), 1u);
  EXPECT_NEAR(falls[0], 2.5f, 0.3f);

  // Each wait comes before its press. The second press adds a jump in the air, the third finds
  // none left, so the peak is about 2 * 2.5 = 5 m.
  for (double wait : {0.0, 0.45, 0.3}) {
    engine.Seconds(wait);
    Jump();
  }
  EXPECT_NEAR(HighestWithin(2), 5, 0.5f);
  EXPECT_EQ(robot.State(), PlayerState::idle);

  // The roof's underside is at 4.9 - 0.1 = 4.8 m and the robot is 2 * 2.25 = 4.5 m high, which
  // leaves it 0.3 m to rise.
  Block({0, 4.9f, 0}, {8, 0.2f, 8});
  Jump();
  EXPECT_LT(HighestWithin(1.5f), 0.4f);
  EXPECT_EQ(robot.State(), PlayerState::idle);
}

TEST_F(WarRobotTest, ItJumpsOntoALedgeAndStillOffItsEdge) {
  // The ledge reaches from z = 8 to 18 and is 2 m high, more than a step, so it has to jump ahead
  // of it.
  Block({0, 1, 13}, {20, 2, 10});
  Hub::Vertical = 1;
  ASSERT_TRUE(engine.RunUntil([&] { return Feet().z > 4.5f; }));
  Jump();
  ASSERT_TRUE(engine.RunUntil([&] { return Feet().z > 13; }, 3));
  EXPECT_NEAR(Feet().y, 2, 0.1f);
  EXPECT_EQ(robot.State(), PlayerState::running);

  // A moment after the edge, it still has both jumps.
  int jumps = 0;
  robot.jumping.OnJump.Add([&] { ++jumps; });
  ASSERT_TRUE(engine.RunUntil([&] { return !robot.IsGrounded(); }));
  engine.Seconds(0.1);
  // Had leaving the edge cost it the jump from the ground, only one of the three presses would
  // count.
  for (int i = 0; i < 3; ++i) Jump();
  EXPECT_EQ(jumps, 2);
}

TEST_F(WarRobotTest, ItSlidesOffWhatIsTooSteep) {
  // At 60 degrees the slab is steeper than the default slopeLimit of 50.
  Block({0, 0, 20}, {20, 1, 30}, Quat::FromEuler(60, 0, 0));
  node.SetPosition({0, 16, 16});
  ASSERT_TRUE(engine.RunUntil([&] { return robot.State() == PlayerState::slopeSliding; }));
  engine.Seconds(4);
  EXPECT_EQ(robot.State(), PlayerState::idle);
  EXPECT_NEAR(Feet().y, 0, 0.1f);
}

TEST_F(WarRobotTest, ItPushesACarOutOfItsWay) {
  AddVehicleWorld(node.GetScene());
  Node& car = Make("vehicles/pico", {0, 0, 8}, 90);
  Hub::Vertical = 1;
  engine.Seconds(4);
  // Unhindered it would come to 24 m. The car's own distance shows that it was pushed and not
  // walked through.
  EXPECT_GT(Feet().z, 12);
  EXPECT_GT(Vec3::Distance(car.Position(), {0, 0.5f, 8}), 3);
}

TEST_F(WarRobotTest, LeftInAJumpItComesDownAndTheNextDriverFindsItStanding) {
  Jump();
  robot.SetInput(nullptr);
  engine.Seconds(5);
  EXPECT_NEAR(Feet().y, 0, 0.1f);
  EXPECT_EQ(robot.Velocity(), Vec3());

  // Laid almost flat while nobody drives, it must be stood up by the next driver's entry.
  node.SetPose({0, 0.8f, 0}, Quat::FromEuler(80, 0, 0));
  engine.Seconds(0.2);
  robot.SetInput(&input);
  engine.Seconds(1.5);
  EXPECT_GT(node.Up().y, 0.999f);
  EXPECT_NEAR(Feet().y, 0, 0.1f);
  EXPECT_EQ(robot.State(), PlayerState::idle);
}

}  // namespace
}  // namespace vehicles::warrobot
