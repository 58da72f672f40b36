// Real cars with drivers of their own, on a plain.

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/collider.h"
#include "game/core/base/tags_layers.h"
#include "game/testing/vehicles/car_trial.h"
#include "game/vehicles/features/ai/traffic_car_driver_brain.h"
#include "game/vehicles/features/driving/driver_settings.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"
#include "game/vehicles/physics/traffic_observation_provider.h"
#include "game/vehicles/physics/vehicle_data.h"

namespace vehicles {
namespace {

using engine::Vec3;
using Mode = VehicleSimulationMode;
using Path = std::vector<Vec3>;

// The player's own car stands at (3, 7); the road runs north along x = 100.
class TrafficDriveTest : public testing::Test {
 protected:
  // Brain is the kind of driver, so the same setup serves both the traffic driver and the ordinary
  // one. ASSERT_TRUE leaves only the function it stands in, which has to return void for that.
  template <class Brain>
  void Start(const char* model, const char* driver, Path path, bool looped = false) {
    car = &trial.AddCar(model, {100, 0, 0});
    car->Simulation()->ObservationProvider = &provider;
    brain = std::make_shared<Brain>(engine::TheContent().Find<DriverSettings>(driver));
    ASSERT_TRUE(brain->EnterVehicle(car->GetNode().GetComponent<IEnterableVehicle>()));
    brain->SetWaypoints(std::move(path), looped, false);
  }
  // The default road is so long that its end plays no part: to use it up within 40 s the car would
  // have to do 50 m/s.
  void StartTraffic(const char* model = "marlin", Path path = {{100, 0, 0}, {100, 0, 2000}}) {
    Start<TrafficCarDriverBrain>(model, "drivers/traffic", std::move(path));
    ASSERT_LT(SecondsUntil([&] { return Glides(); }), 4) << model;
  }
  // The comma matters: the brain gets its 0.02 s first, and only then is the condition looked at.
  // Tests that set an upper bound count on a timed-out run giving back at least its limit.
  float SecondsUntil(const std::function<bool()>& condition, float seconds = 40) {
    return trial.RunUntil([&] { return brain->UpdateFrame(0.02f), condition(); }, seconds);
  }
  void Run(float seconds) {
    SecondsUntil([] { return false; }, seconds);
  }
  bool Glides() const { return car->Simulation()->Mode() == Mode::Traffic; }
  Vec3 Place() const { return car->GetNode().Position(); }

  // Members are destroyed in reverse order. The cars are given the address of the provider, so it
  // stands before the trial to outlive it.
  TrafficObservationProvider provider;
  test::CarTrial trial{"bison"};
  MortavinCar* car = nullptr;
  std::shared_ptr<DriverBrain> brain;
};

TEST_F(TrafficDriveTest, EveryKindGlidesRoundACornerOnTurningWheels) {
  for (const char* model : {"pico", "marlin", "mule", "bison", "taxi", "comet", "scooter"}) {
    StartTraffic(model, {{100, 0, 0}, {100, 0, 60}, {200, 0, 60}});
    const Wheel& front = *car->vehicle->wheels.front();
    float mostSteering = 0;
    SecondsUntil([&] {
      // The corner turns right, from north to east, and that counts as positive. Steering only to
      // the left would leave this at 0.
      mostSteering = std::max(mostSteering, engine::DeltaAngle(0, front.GetNode().LocalRotation().Euler().y));
      return Place().x > 130 || !Glides();
    });
    EXPECT_TRUE(Glides() && Place().x > 130) << model;
    EXPECT_GT(mostSteering, 10) << model;
    EXPECT_NEAR(front.Rim->Position().y, front.Radius(), 0.04f) << model;

    // The top of a rolling wheel moves forwards.
    Vec3 top = front.Rim->Rotation().Inverse() * Vec3::Up();
    Run(0.02f);
    // The point that was topmost is kept in the rim's own frame, then turned back into the world
    // one step later. The car now heads east, so forwards is +x; 0.05 is about 3 degrees in 0.02
    // s.
    EXPECT_GT((front.Rim->Rotation() * top).x, 0.05f) << model;
    car->GetNode().Destroy();
  }
}

// Each path is 80 m long, so getting beyond 300 m takes the first and at least three more: 80 + 3
// * 80 = 320.
TEST_F(TrafficDriveTest, TheNextPathJoinsOnWithoutAStop) {
  StartTraffic("marlin", {{100, 0, 0}, {100, 0, 80}});
  static_cast<TrafficCarDriverBrain&>(*brain).NextPathRequested.Add([](TrafficCarDriverBrain& self) {
    TrafficPathRequest request;
    ASSERT_TRUE(self.TryBeginNextPath(request));
    Path next{request.Position, request.Position + request.Direction * 80};
    EXPECT_TRUE(self.TryAcceptNextPath(request, std::make_shared<const Path>(next)));
  });
  // He needs time to pick up speed, or the check for less than 20 km/h would end the next run at
  // once.
  Run(4);
  SecondsUntil([&] { return Place().z > 300 || !Glides() || car->GetSpeed() < 20; });
  EXPECT_GT(Place().z, 300);
}

TEST_F(TrafficDriveTest, ARammedCarIsPushedAsideAndFindsItsLaneAgain) {
  StartTraffic();
  Run(5);
  // Where the car will be in 0.1 s: at 36 km/h that is 1 m further on. The rammer covers about 1.1
  // m of its 4.2 m by then, which leaves some 3.1 m between the middles for the two bodies.
  const Vec3 meeting = Place() + car->GetNode().Forward() * (car->GetSpeed() / 3.6f * 0.1f);
  MortavinCar& rammer = trial.AddCar("bison", {meeting.x - 4.2f, 0, meeting.z}, 90);
  rammer.carRigidbody->SetVelocity({40 / 3.6f, 0, 0});
  ASSERT_LT(SecondsUntil([&] { return !Glides(); }), 1);
  float pushed = 0;
  EXPECT_LT(SecondsUntil([&] { return pushed = std::max(pushed, Place().x - 100), Glides(); }), 20);
  EXPECT_GE(pushed, 2);
  Run(2);
  EXPECT_NEAR(Place().x, 100, 0.05f);
}

TEST_F(TrafficDriveTest, TrafficGetsPastACarLeftInItsLane) {
  // Nobody sits in it, so he doesn't queue behind it as he would behind a car with a driver.
  trial.AddCar("mule", {100, 0, 80}).SleepVehicle();
  StartTraffic();
  SecondsUntil([&] { return Place().z > 60; });
  EXPECT_LT(SecondsUntil([&] { return Place().z > 90 && Glides(); }), 20);
}

TEST_F(TrafficDriveTest, ItQueuesForAWhileBehindWhoSitsInHisVehicle) {
  for (const char* model : {"bison", "lorry"}) {
    const auto& kind = *engine::TheContent().Find<VehicleData>(std::string("vehicles/") + model);
    engine::Node& ahead = kind.Instantiate({{100, 0, 80}, {}});
    CarDriverBrain waiting(engine::TheContent().Find<DriverSettings>("drivers/police"));
    ASSERT_TRUE(waiting.EnterVehicle(ahead.GetComponent<IEnterableVehicle>()));
    StartTraffic();
    SecondsUntil([&] { return car->GetSpeed() < 1 || !Glides(); });
    // He queues for 4 s, but his waiting already counts below 0.5 m/s, which is 1.8 km/h, and this
    // clock starts only below 1 km/h. Hence the bound of 3.
    EXPECT_GT(SecondsUntil([&] { return !Glides(); }, 20), 3) << model;
    car->GetNode().Destroy();
    ahead.Destroy();
  }
}

TEST_F(TrafficDriveTest, WhoStandsInTheLaneOrBesideACarLeftThereIsNotRunDown) {
  engine::Node& player = engine::Node::Create("Player");
  player.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerPlayer);
  player.AddComponent<engine::CharacterCapsule>(1.8f);
  for (float x : {100.0f, 98.2f}) {
    player.SetPosition({x, 1, 81});
    if (x != 100) trial.AddCar("mule", {100, 0, 80}).SleepVehicle();  // he has just got out of it
    StartTraffic();
    float fastestAtHim = 0;  // km/h
    SecondsUntil([&] {
      // Seen from the car, z is ahead and x to the side, so the box below covers only the space
      // right before its nose.
      Vec3 way = car->GetNode().Rotation().Inverse() * (player.Position() - Place());
      if (way.z > 0 && way.z < 2.7f && std::fabs(way.x) < 1.3f)
        fastestAtHim = std::max(fastestAtHim, car->GetSpeed());
      return Place().z > 80;
    });
    // Stopping far away would also keep the player unhurt, so the car must have come close to him.
    EXPECT_GT(Place().z, 65) << x;
    EXPECT_LT(fastestAtHim, 3.6f) << x << ": a harder touch hurts him";
    car->GetNode().Destroy();
  }
}

TEST_F(TrafficDriveTest, AnOrdinaryDriverLapsABlockAndFreesHimselfFromAWallAndFromHisRoof) {
  Start<CarDriverBrain>("marlin", "drivers/police",
                        {{100, 0, 150}, {250, 0, 150}, {250, 0, -50}, {100, 0, -50}}, true);
  engine::Node& wall = engine::Node::Create("Wall");
  wall.SetPosition({100, 1, 5});
  wall.AddComponent<engine::BoxCollider>(Vec3(2.5f, 2, 1));
  EXPECT_LT(SecondsUntil([&] { return Place().z > 12; }), 15);
  EXPECT_LT(SecondsUntil([&] { return brain->Waypointer.Index() == 3; }, 60), 60);

  // Upside down and a little above the ground, without any speed left, so that only his own
  // efforts can right the car. Up().y above 0.95 means a tilt of less than about 18 degrees.
  car->GetNode().SetPose(Place() + Vec3::Up() * 1.5f, engine::Quat::FromEuler(0, 270, 180));
  car->carRigidbody->SetVelocity({});
  EXPECT_LT(SecondsUntil([&] { return car->GetNode().Up().y > 0.95f && car->IsGrounded(); }), 5);
}

}  // namespace
}  // namespace vehicles
