/*
 * Checks what a traffic driver does to his Input when his car is placed and given a speed by hand.
 * The fixture seats a TrafficCarDriverBrain in a dummy vehicle, Think runs his frames in steps of
 * 0.1 s, and the tests read steering, throttle, brake and events afterwards. Think calls only
 * UpdateFrame, so a test sets each change of speed or place itself.
 */
#include "engine/physics/physics_fixture.h"
#include "game/scene/damage/unit_damage_receiver.h"
#include "game/vehicles/features/ai/traffic_car_driver_brain.h"
#include "game/vehicles/features/driving/driver_settings.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"

namespace vehicles {
namespace {

using engine::Node;
using engine::Vec3;
using Path = std::vector<Vec3>;

// Goes nowhere by itself: the tests put it where they want it, and read what its driver does.
class Dummy : public engine::Component, public IVehicle {
 public:
  // The input is dropped, so the driver's commands never reach the body.
  void SetInput(IVehicleInput*) override {}
  Node* GetTransform() const override { return &GetNode(); }
  Node* GetMovingTransform() const override { return &GetNode(); }
  engine::RigidBody* GetRigidBody() const override { return GetNode().GetComponent<engine::RigidBody>(); }
  // From m/s to km/h, the unit of the driver's speeds.
  float GetSpeed() const override { return GetRigidBody()->Velocity().Length() * 3.6f; }
  const VehicleCameraData* GetCameraSettings() const override { return nullptr; }
  const std::vector<engine::Ref<Node>>& GetCameraViewsPositions() const override { return _views; }
  bool IsGrounded() const override { return true; }
  VehicleType GetVehicleType() const override { return VehicleType::Car; }
  Node* GetTopPoint() const override { return nullptr; }
  Node* GetEjectionPoint() const override { return nullptr; }

 private:
  std::vector<engine::Ref<Node>> _views;
};

class DriverBrainTest : public engine::PhysicsTest {
 protected:
  DriverBrainTest() {
    settings.checkObstaclesLayerMask = core::TagsLayers::AllLayersMask;
    // EnterVehicle looks for an IVehicle on the car's node, so the dummy has to be there first.
    car.AddComponent<Dummy>();
    car.AddComponent<scene::UnitDamageReceiver>();
    EXPECT_TRUE(brain->EnterVehicle(&car.AddComponent<VehicleEnterableView>()));
  }
  void Think(float seconds) {
    // Rounded, because a product such as 0.7f * 10 may fall just short of a whole number and lose
    // a frame.
    for (int i = 0; i < int(std::lround(seconds * 10)); ++i) brain->UpdateFrame(0.1f);
  }
  void SetSpeed(float kmh) { body.SetVelocity({0, 0, kmh / 3.6f}); }

  // The order matters: car is taken from body, brain gets the address of settings, and input
  // refers into brain.
  DriverSettings settings;
  engine::RigidBody& body = MovingBox({}, {2, 1, 4}, 1200);
  Node& car = body.GetNode();
  std::shared_ptr<TrafficCarDriverBrain> brain = std::make_shared<TrafficCarDriverBrain>(&settings);
  const AIVehicleInput& input = brain->Input;
};

TEST_F(DriverBrainTest, SlowsDownForBendsAndForTheEnd) {
  SetSpeed(50);
  struct Case {
    const char* what;
    Path path;
    bool speedsUp;
  };
  for (const Case& c :
       {Case{"open road", {{0, 0, 20}, {0, 0, 200}}, true},
        Case{"a bend", {{0, 0, 10}, {5, 0, 12}, {200, 0, 12}}, false},
        Case{"a far bend", {{0, 0, 70}, {200, 0, 70}}, true}, Case{"the end", {{0, 0, 15}}, false}}) {
    brain->SetWaypoints(c.path, false, false);
    Think(0.1f);
    // The exact 1 and -1 are the ends of the clamp, which hide the randomly drawn temperament.
    EXPECT_EQ(input.GetAcceleration(), c.speedsUp ? 1 : -1) << c.what;
  }
}

TEST_F(DriverBrainTest, ArrivesOnlyWhenItStandsAndMayBeDroppedThere) {
  std::weak_ptr<DriverBrain> weak = brain;
  brain->ReachedDestination.Add([&](DriverBrain& self) {
    self.ExitVehicle();
    // Drops the last shared_ptr in the middle of the brain's own UpdateFrame. After that neither
    // brain nor input may be used, as input refers into the destroyed object.
    brain.reset();
  });
  brain->SetWaypoints(Path{{0, 0, 4}}, false, true);
  SetSpeed(30);
  Think(0.1f);
  EXPECT_TRUE(input.GetBraking() && brain->IsMoving());
  // Below the 1 km/h that counts as standing, so this frame announces the arrival.
  SetSpeed(0.5f);
  Think(0.1f);
  EXPECT_TRUE(weak.expired());
}

TEST_F(DriverBrainTest, BacksOutThreeTimesAndThenHasTheCarReset) {
  int resets = 0;
  brain->Input.ResetVehicle.Add([&] { ++resets; });
  // The car stands on the first point, so the first frame moves on to the one 200 m ahead.
  brain->SetWaypoints(Path{{0, 0, 0}, {0, 0, 200}}, false, false);
  Think(4.8f);
  EXPECT_EQ(input.GetAcceleration(), 1);
  // The samples fall at 5.6, 6.9 and 8.4 s, one in each attempt. The waits grow because the
  // attempts do, and the side changes each time.
  for (auto [wait, steering] : {std::pair(0.8f, -1), {1.3f, 1}, {1.5f, -1}}) {
    Think(wait);
    EXPECT_EQ(input.GetAcceleration(), -0.4f);
    EXPECT_EQ(input.GetSteering(), steering);
  }
  EXPECT_EQ(resets, 0);
  // At 9.9 s the third attempt is over and the reset has taken the place of a fourth.
  Think(1.5f);
  EXPECT_EQ(resets, 1);

  // Moving, so that the second reset comes from lying on the roof and not from being stuck.
  SetSpeed(20);
  // A roll of 170 degrees turns the up vector to a y of about -0.98.
  car.SetRotation(engine::Quat::FromEuler(0, 0, 170));
  Think(3.2f);
  EXPECT_EQ(resets, 2) << "on its roof";
}

TEST_F(DriverBrainTest, SwervesAwayFromWhatIsAheadOnly) {
  SetSpeed(40);
  brain->SetWaypoints(Path{{0, 0, 200}}, false, false);
  Node& other = MovingBox({}, {2, 1, 4}, 1200).GetNode();
  // Dead ahead he goes right, and with the obstacle a little to the right he goes left. The last
  // one has a cosine of about 0.32, outside the cone of 0.8, and is ignored.
  for (auto [position, steering] :
       {std::pair(Vec3(0, 0, 12), 0.8f), {{2, 0, 12}, -0.8f}, {{9, 0, 3}, 0.0f}}) {
    other.SetPosition(position);
    float hardest = 0;
    Think(1);  // the last dodge ends
    for (int i = 0; i < 20; ++i) {
      Think(0.1f);
      // Between dodges he steers straight at his waypoint, which gives 0, so only the swerve is
      // kept.
      if (input.GetSteering() != 0) hardest = input.GetSteering();
    }
    EXPECT_FLOAT_EQ(hardest, steering);
  }
}

TEST_F(DriverBrainTest, AsksForTheNextPathAndIgnoresLateAnswers) {
  std::vector<TrafficPathRequest> requests;
  // Each event adds an entry for TryBeginNextPath to fill, so the size of the list counts the
  // requests.
  brain->NextPathRequested.Add(
      [&](TrafficCarDriverBrain& self) { self.TryBeginNextPath(requests.emplace_back()); });
  const TrafficPath next = std::make_shared<const Path>(Path{{0, 0, 0}, {0, 0, 200}});
  Think(1);
  ASSERT_EQ(requests.size(), 1u);
  brain->RejectNextPath(requests[0]);
  // After a rejection he pauses: nothing by 1.8 s, a new request by 2.2 s.
  Think(1.8f);
  EXPECT_EQ(requests.size(), 1u);
  Think(0.4f);
  ASSERT_EQ(requests.size(), 2u);
  // The second request has replaced the first, so an answer to the first is refused although its
  // path is good.
  EXPECT_FALSE(brain->TryAcceptNextPath(requests[0], next));
  EXPECT_TRUE(brain->TryAcceptNextPath(requests[1], next));
  EXPECT_TRUE(brain->IsMoving());

  ASSERT_TRUE(brain->TryBeginNextPath(requests[0]));
  // Leaving the car also voids a request that is still open.
  brain->ExitVehicle();
  EXPECT_FALSE(brain->TryAcceptNextPath(requests[0], next));
}

}  // namespace
}  // namespace vehicles
