// The modes of a real car, with a traffic motor that only goes straight.

#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "game/scene/markers/virtual_parent.h"
#include "game/testing/vehicles/car_trial.h"
#include "game/vehicles/features/input/ai_vehicle_input.h"
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"

namespace vehicles {
namespace {

using engine::Node;
using engine::RigidBody;
using engine::Vec3;
using enum VehicleSimulationMode;
using Bridge = VehiclePhysicsBridge;
using Reason = VehicleModeRequestReason;

// Carries the body along at a velocity that the test sets. Motion reports that velocity and not
// the body's own, so it is the speed a car takes with it out of traffic.
class StraightMotor : public IVehicleTrafficMotor {
 public:
  explicit StraightMotor(RigidBody& body) : _body(body) {}
  bool isReady = true;
  Vec3 velocity;

  bool IsReady() const override { return isReady; }
  VehicleMotionState Motion() const override {
    return {VehicleGroundContact::Grounded, _body.Position(), _body.Rotation(), velocity};
  }
  void Activate(const VehicleMotionState&) override {}
  void Deactivate() override {}
  void FixedStep(float deltaTime) override { _body.MovePosition(_body.Position() + velocity * deltaTime); }
  void Reset() override { isReady = false; }

 private:
  RigidBody& _body;
};

class VehicleSimulationTest : public testing::Test {
 protected:
  // Driver, motor and eligibility are in place before Rejoin asks for Traffic, so each test starts
  // in Traffic with a motor that stands still.
  VehicleSimulationTest() {
    driver.UsesTrafficSimulation = true;
    trial.Run(0.5f);
    car.SetInput(&driver);
    simulation.RegisterTrafficMotor(&motor);
    simulation.SetTrafficEligibility(true);
    EXPECT_TRUE(Rejoin());
  }
  // Members are destroyed in reverse order, so the motor goes before the trial and its car.
  // Without this the controller would keep a pointer to a motor that is gone.
  ~VehicleSimulationTest() override {
    car.GetNode().SetActive(false), simulation.RegisterTrafficMotor(nullptr);
  }
  bool Rejoin() { return simulation.TrySetMode(Traffic, Reason::Recovery); }
  // The crate starts 1.5 m away along the world's x axis and, without gravity, flies level at the
  // car. The run ends once the car leaves Traffic, so that a test reads the velocities of that
  // moment, or after 1.5 s, in which a crate at 0.4 m/s covers 0.6 m.
  void Throw(float kilograms, float speed) {
    Node& crate = Node::Build("Crate", nullptr, [&](Node& node) {
      node.SetPosition(body.Position() + Vec3(-1.5f, 0.2f, 0));
      node.AddComponent<engine::SphereCollider>(0.25f);
      node.AddComponent<RigidBody>(kilograms).SetUsesGravity(false);
    });
    crate.Require<RigidBody>().SetVelocity({speed, 0, 0});
    trial.RunUntil([&] { return simulation.Mode() != Traffic; }, 1.5f);
    crate.Destroy();
  }

  test::CarTrial trial{"marlin"};
  MortavinCar& car = trial.AddCar("marlin", {3, 0, 60});
  RigidBody& body = *car.carRigidbody;
  VehicleSimulationController& simulation = *car.Simulation();
  AIVehicleInput driver;
  StraightMotor motor{body};
};

TEST_F(VehicleSimulationTest, OnlyWhatIsHeavyAndFastKnocksItOutOfTraffic) {
  Throw(10, 10);
  EXPECT_EQ(simulation.Mode(), Traffic);
  // Momentum is 100 kg m/s for the first crate, 520 for this one and 7800 for the last: neither
  // speed nor weight is enough alone.
  Throw(1300, 0.4f);
  EXPECT_EQ(simulation.Mode(), Traffic);
  Throw(1300, 6);
  EXPECT_EQ(simulation.Mode(), PassivePhysics);
  EXPECT_NEAR(body.Velocity().x, 3, 0.5f);  // two equal masses share the speed
  EXPECT_TRUE(body.IsContinuous());
  trial.Run(1);
  EXPECT_FALSE(body.IsContinuous());
}

TEST_F(VehicleSimulationTest, RammedItIsPushedAwayAndTheRammerRollsOn) {
  trial.Cruise(40);
  // The comma renews the rammer's speed at each check before the mode is looked at.
  trial.RunUntil([&] { return trial.HoldSpeed(40), simulation.Mode() != Traffic; }, 5);
  EXPECT_NEAR(trial.Body().Velocity().z, 6.5f, 1.5f);
  VehicleInputSystem::Vertical = 0;
  trial.Run(3);
  EXPECT_GT(body.Position().z, 62);
}

TEST_F(VehicleSimulationTest, ItLeavesTrafficWithItsSpeed) {
  motor.velocity = {0, 0, 12};
  trial.Run(1);
  // 12 m/s times 3.6 is 43.2 km/h.
  EXPECT_NEAR(car.GetSpeed(), 43.2f, 0.1f);
  EXPECT_EQ(car.GetController<StraightMotor>(), &motor);
  // A motor that is no longer ready is enough to end Traffic, with no request made.
  motor.isReady = false;
  trial.Run(0.02f);
  EXPECT_EQ(simulation.Mode(), PassivePhysics);
  EXPECT_NEAR(body.Velocity().z, 12, 0.5f);
}

TEST_F(VehicleSimulationTest, RequestsAreRankedAndGoStale) {
  VehicleSimulationToken token = simulation.CaptureToken();
  EXPECT_FALSE(simulation.RequestMode(PassivePhysics, Reason::Parking, token));  // it has a driver
  EXPECT_TRUE(simulation.RequestMode(PassivePhysics, Reason::Impact, token));
  // The token is still good, but the accepted Impact is waiting and a Driver request does not
  // displace it.
  EXPECT_FALSE(simulation.RequestMode(Traffic, Reason::Driver, token));
  EXPECT_FALSE(simulation.CanUpdateTrafficRoute(token));
  simulation.FixedStep(0);
  EXPECT_EQ(simulation.Mode(), PassivePhysics);
  // The mode has changed since the token was captured, which makes it stale. The same request
  // passes below with a fresh one.
  EXPECT_FALSE(simulation.RequestMode(Traffic, Reason::Recovery, token));

  EXPECT_TRUE(simulation.RequestMode(Traffic, Reason::Recovery, simulation.CaptureToken()));
  simulation.PrepareImpact(true);
  EXPECT_FALSE(simulation.ApplyPendingMode());
  EXPECT_FALSE(
      trial.car->Simulation()->TrySetMode(PassivePhysics, Reason::Impact));  // never under the player
}

TEST_F(VehicleSimulationTest, WhileItIsHeldItStaysOutOfTraffic) {
  RigidBody* held = nullptr;
  VehiclePhysicsInteraction grab;
  ASSERT_TRUE(Bridge::TryBeginInteraction(&body, held, grab));
  EXPECT_FALSE(held->IsKinematic() || Rejoin());
  grab.Dispose();
  EXPECT_FALSE(grab.IsCurrent());
  EXPECT_TRUE(Rejoin());

  // The second placement replaces the first, so the first token cannot end it, and collisions stay
  // off until the second is handed in.
  VehiclePlacementToken first = simulation.BeginPlacement(), second = simulation.BeginPlacement();
  EXPECT_FALSE(Bridge::TryBeginInteraction(&body, held, grab));
  EXPECT_EQ(simulation.PhysicsInteractionCount(), 0);
  EXPECT_FALSE(simulation.EndPlacement(first) || body.DetectsCollisions());
  EXPECT_TRUE(simulation.EndPlacement(second));
  EXPECT_TRUE(simulation.Mode() == PassivePhysics && !body.IsKinematic() && body.DetectsCollisions());
}

TEST_F(VehicleSimulationTest, ABlastTakesItOnceAndNotInItsNextLife) {
  // Both are captured before the car is switched off and on, so `back` belongs to its former life
  // when it is used at the end.
  VehiclePhysicsTarget front = Bridge::Capture(body.Colliders()[0]),
                       back = Bridge::Capture(body.Colliders()[1]);
  VehicleImpactBatch batch = Bridge::BeginImpactBatch();
  EXPECT_TRUE(batch.TryAdd(front));
  EXPECT_FALSE(batch.TryAdd(back));
  EXPECT_EQ(Bridge::Prepare(front, true), &body);
  EXPECT_FALSE(body.IsKinematic());

  car.GetNode().SetActive(false);
  car.GetNode().SetActive(true);
  car.ActivateVehicle();
  EXPECT_EQ(simulation.Mode(), DravoDriving);
  EXPECT_EQ(Bridge::Prepare(back, true), nullptr);
}

TEST_F(VehicleSimulationTest, VirtualParentsInARingLeadNowhere) {
  Node &one = Node::Create("One"), &other = Node::Create("Other");
  one.AddComponent<scene::VirtualParent>().SetParent(&other);
  auto& link = other.AddComponent<scene::VirtualParent>();
  link.SetParent(&one);
  // One leads to Other and back to One, and the search has to end with nothing instead of
  // circling. Once the second link points at the car, the same chain reaches its simulation.
  EXPECT_EQ(Bridge::ResolveSimulation(&one), nullptr);
  link.SetParent(&car.GetNode());
  EXPECT_EQ(Bridge::ResolveSimulation(&one), &simulation);
}

}  // namespace
}  // namespace vehicles
