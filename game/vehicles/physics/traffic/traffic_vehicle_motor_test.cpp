/*
 * Drives the motor in a small physics world, with a plain box as the car and a presentation that
 * does nothing. Start gives it a route from the origin at 14 m/s and activates it; Drive then
 * alternates motor steps of 0.02 s with single frames of the world, and the tests read the outcome
 * from the body or from the motor's motion. They cover joining a route, corners and the end,
 * waiting for obstacles, handing over to physics and coming back.
 */
#include "game/vehicles/physics/traffic/traffic_vehicle_motor.h"

#include "engine/physics/physics_fixture.h"
#include "game/vehicles/physics/traffic/traffic_probes.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_observer.h"
#include "game/vehicles/physics/traffic_observation_provider.h"

namespace vehicles {
namespace {

using engine::Quat;
using engine::Vec3;

struct NoLooks : ITrafficVehiclePresentation {
  void Activate() override {}
  void Step(const Quat&, const Quat&, float, float, float, float) override {}
  void Deactivate() override {}
};

// Each call makes a list of its own, so two paths with equal points are still different paths to
// the motor.
TrafficPath PathOf(std::vector<Vec3> points) {
  return std::make_shared<const std::vector<Vec3>>(std::move(points));
}

// A box for a car, with real senses.
class TrafficMotorTest : public engine::PhysicsTest {
 protected:
  static constexpr TrafficVehicleSize kSize{1.8f, 1.4f, -1.4f, 0.5f, 35};

  TrafficMotorTest() {
    Ground();
    body.SetKinematic(true);
  }
  // Takes a point on the ground and lifts it by the ride height, so a y of 0 stands on the road
  // and 0.8 hangs in the air.
  static VehicleMotionState At(Vec3 position, float yaw = 0, Vec3 velocity = {}) {
    return {VehicleGroundContact::Grounded,
            position + Vec3::Up() * kSize.RideHeight,
            Quat::Yaw(yaw),
            velocity,
            {}};
  }
  // A failed ASSERT leaves only this helper; the calling test goes on.
  void Start(const TrafficPath& path) {
    ASSERT_TRUE(motor.TrySetRoute(path, false, 14, At({}), false));
    motor.Activate(At({}));
  }
  void Drive(double seconds) {
    for (int i = 0; i < int(seconds * 50); ++i) {
      motor.FixedStep(0.02f);
      Frames(1);
    }
  }
  float Z() const { return motor.Motion().Position.z; }

  const TrafficPath straight = PathOf({{0, 0, 0}, {0, 0, 100}});
  // The motor and its senses hold references to these settings, so a test can still change them
  // after the fixture is built.
  TrafficVehicleSettings settings;
  TrafficObservationProvider provider;
  engine::RigidBody& body = MovingBox({0, 0.5f, 0}, {1.8f, 0.6f, 4}, 1200);
  TrafficRoadProbe road{body, settings, engine::kAllLayers, engine::kAllLayers, kSize, true};
  TrafficVehicleObserver observer{body, settings, engine::kAllLayers, kSize, provider};
  TrafficRecoveryProbe room{body, engine::kAllLayers, engine::kAllLayers};
  NoLooks looks;
  // Declared last: everything it refers to is built before it and destroyed after it.
  TrafficVehicleMotor motor{body, settings, kSize, {road, looks, &observer, &room, &provider}};
};

TEST_F(TrafficMotorTest, EntersOnlyARouteThatItStandsOnAndCanSteer) {
  EXPECT_FALSE(motor.TrySetRoute(straight, false, 61, At({}), false)) << "too fast";
  EXPECT_FALSE(motor.TrySetRoute(straight, false, 14, At({2, 0, 3}), false)) << "beside it";
  EXPECT_FALSE(motor.TrySetRoute(straight, false, 14, At({}, 20), false)) << "across it";
  EXPECT_FALSE(motor.TrySetRoute(straight, false, 14, At({}, 0, {0, 0, -1}), false)) << "rolling back";
  EXPECT_FALSE(motor.TrySetRoute(straight, false, 14, At({0, 0.8f, 0}), false)) << "in the air";
  EXPECT_FALSE(motor.TrySetRoute(PathOf({{0, 0, 0}, {0, 0, 9}, {3, 0, 9}}), false, 14, At({}), false))
      << "too tight";
  EXPECT_FALSE(motor.IsReady());
  // Together with the refusals above this brackets the tolerance: 0.5 m aside passes and 2 m does
  // not, a yaw of 10 passes and 20 does not.
  EXPECT_TRUE(motor.TrySetRoute(straight, false, 14, At({0.5f, 0, 3}, 10), false));
}

TEST_F(TrafficMotorTest, SlowsForACornerAndStopsAtTheEnd) {
  Start(PathOf({{0, 0, 0}, {0, 0, 80}, {60, 0, 80}}));
  float fastest = 0, inCorner = kUnlimited;
  // Gives up after 30 s, so a car that never arrives fails the test instead of hanging it.
  for (int i = 0; i < 300 && !motor.HasArrived(); ++i) {
    Drive(0.1);
    fastest = std::max(fastest, motor.Motion().Speed());
    if (Vec3::Distance(body.Position(), {0, 0.5f, 80}) < 4)
      inCorner = std::min(inCorner, motor.Motion().Speed());
  }
  EXPECT_NEAR(fastest, 14, 0.3f);
  EXPECT_NEAR(inCorner, 3.3f, 0.8f);
  EXPECT_TRUE(motor.HasArrived());
  EXPECT_LT(Vec3::Distance(body.Position(), {60, 0.5f, 80}), 0.05f);
}

TEST_F(TrafficMotorTest, ByItselfItWaitsBehindWhatIsHeavyAndGoesOnWhenThatHasGone) {
  MovingBox({0, 0.3f, 20}, {0.6f, 0.6f, 0.6f}, 20).SetKinematic(true);  // too light to matter
  engine::RigidBody& lorry = MovingBox({0, 1, 50}, {2, 2, 6}, 3000);
  Start(straight);
  Drive(12);
  EXPECT_TRUE(motor.IsReady());
  // The lorry's rear is at 50 - 3 = 47 and the car reaches 2 m ahead of its centre, so it waits
  // about 2.8 m behind. Being past 20 also shows that the light box did not hold it up.
  EXPECT_NEAR(Z(), 42.2f, 0.8f);
  lorry.GetNode().Destroy();
  Drive(3);
  EXPECT_GT(Z(), 55);
}

TEST_F(TrafficMotorTest, WithADriverItHandsOverJustBeforeAContact) {
  ASSERT_TRUE(motor.ConfigureAmbientDriving(10, 14));
  // The obstacle is once a body that physics can push and once a fixed box.
  for (bool moves : {false, true}) {
    engine::Node& obstacle =
        moves ? MovingBox({0, 1, 60}, {2, 2, 2}, 3000).GetNode() : Box({0, 1, 60}, {2, 2, 2});
    // Ends the previous round; otherwise the second Start would be a change of route under way,
    // not a fresh start.
    motor.Deactivate();
    Start(straight);
    Drive(8);
    EXPECT_FALSE(motor.IsReady());
    EXPECT_GT(Z(), 49);
    // The near face is at 59 and the car's nose 2 m ahead of its centre, so it is handed over
    // between 1 and 8 m short of contact.
    EXPECT_LT(Z(), 56);
    obstacle.Destroy();
  }
}

TEST_F(TrafficMotorTest, OneThatYieldsDoesNotStopForACarBeyondItsTurn) {
  settings.Observation.Yields = true;
  settings.SafetyGap = 3.5f;
  ASSERT_TRUE(motor.ConfigureAmbientDriving(10, 14));
  // The box covers z from 42.5 to 44.5. After its turn the car drives along z = 40 and reaches
  // 40.9 at its side, so 1.6 m remain, though the box lies straight ahead before the corner.
  MovingBox({8, 0.7f, 43.5f}, {4.5f, 1.4f, 2}, 1200);  // in the other lane of the side street
  Start(PathOf({{0, 0, 0}, {0, 0, 40}, {60, 0, 40}}));
  Drive(2);
  // Measured only after 2 s, so that pulling away from rest does not count as slowing down.
  float slowest = kUnlimited;
  for (int i = 0; i < 100 && body.Position().x < 15; ++i) {
    Drive(0.1);
    slowest = std::min(slowest, motor.Motion().Speed());
  }
  EXPECT_GT(slowest, 3);
}

TEST_F(TrafficMotorTest, ReturnsOnlyOntoItsOwnFreeRoute) {
  Start(straight);
  motor.Deactivate();
  float entry = 0;
  const VehicleMotionState beside = At({0.5f, 0, 10}, 5, {0, 0, 2});
  // The motion passed in does not move the box, so the body is put in the same pose for the
  // probes.
  body.GetNode().SetPose(beside.Position, beside.Rotation);
  EXPECT_FALSE(motor.TryPrepareRecovery(PathOf(*straight), beside, entry)) << "another list";
  EXPECT_FALSE(motor.TryPrepareRecovery(straight, At({0.5f, 0, 10}, 5, {0, 0, -1}), entry)) << "rolling back";
  EXPECT_FALSE(motor.TryPrepareRecovery(straight, At({0.5f, 0.3f, 10}), entry)) << "too high";
  // Its near face is at 16, 4 m from the car's nose and well within the 8 m that are checked at
  // least.
  engine::Node& parked = MovingBox({0, 0.7f, 18}, {2, 1.4f, 4}, 1200).GetNode();
  EXPECT_FALSE(motor.TryPrepareRecovery(straight, beside, entry)) << "a car ahead";
  parked.Destroy();

  // The order the motor needs: ask, commit the entry, then activate with the same motion.
  ASSERT_TRUE(motor.TryPrepareRecovery(straight, beside, entry));
  ASSERT_TRUE(motor.PrepareRecovery(entry, beside));
  motor.Activate(beside);
  Drive(0.1);
  // The offset is still there after 0.1 s and gone 2 s later: the car glides into line.
  EXPECT_NEAR(body.Position().x, 0.5f, 0.05f) << "no jump";
  Drive(2);
  EXPECT_NEAR(body.Position().x, 0, 0.01f);
}

}  // namespace
}  // namespace vehicles
