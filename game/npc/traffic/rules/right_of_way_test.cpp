// Real cars with drivers of their own, at a crossing on a plain.

#include "game/npc/traffic/rules/right_of_way.h"

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/traffic/rules/road_manners.h"
#include "game/testing/vehicles/car_trial.h"
#include "game/vehicles/features/ai/traffic_car_driver_brain.h"
#include "game/vehicles/features/driving/driver_settings.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_motor.h"
#include "game/vehicles/physics/traffic_observation_provider.h"

namespace npc {
namespace {

using engine::Quat;
using engine::Vec3;

constexpr Vec3 kCrossing(200, 0, 200);
constexpr float kLeft = -90, kStraight = 0, kRight = 90;

// Send puts a car with a driver on the road, and SecondsUntil lets time pass for people, rules and
// drivers alike. cars and drivers are filled together, so one index means the same car in both, in
// the order of sending.
class RightOfWayTest : public testing::Test {
 protected:
  vehicles::MortavinCar& Send(float heading, float turn, float from = 62.5f) {
    const Vec3 in = Quat::Yaw(heading).Forward(), out = Quat::Yaw(heading + turn).Forward();
    std::vector<Vec3> road;
    // from has to be a multiple of 12.5, or the road gets no point in the middle of the crossing.
    // From -62.5 it runs through 0 to 387.5.
    for (float at = -from; at < 400; at += 12.5f) road.push_back(kCrossing + (at < 0 ? in : out) * at);
    std::vector<Vec3> lane = PathHandler::ProcessRoadPath(road, {.SimpleRoadHalfWidth = 2.5f});
    vehicles::MortavinCar& car = trial.AddCar("marlin", lane[0], heading);
    car.Simulation()->ObservationProvider = &provider;
    // Held by pointer, since drivers keeps the bare address, which must stay good when brains
    // grows.
    auto& brain = brains.emplace_back(std::make_shared<RightOfWay::Driver>(
        engine::TheContent().Find<vehicles::DriverSettings>("drivers/traffic")));
    EXPECT_TRUE(brain->EnterVehicle(car.GetNode().GetComponent<vehicles::IEnterableVehicle>()));
    // This gives the lane away, so the car had to be placed at lane[0] before.
    brain->SetWaypoints(std::move(lane), false, false);
    drivers.push_back(brain.get());
    cars.push_back(&car);
    return car;
  }
  float SecondsUntil(const std::function<bool()>& condition, float seconds) {
    return trial.RunUntil(
        [&] {
          for (RoadManners::Person& person : people) person.place += person.velocity * 0.02f;
          // Every fifth step of 0.02 s makes the 0.1 s of RightOfWay::kInterval. The count is a
          // member, so it runs on from one call to the next.
          if (std::exchange(frames, (frames + 1) % 5) == 0) {
            rightOfWay.Update(drivers, sirens);
            manners.Update(drivers, people);
          }
          for (auto* driver : drivers) driver->UpdateFrame(0.02f);
          // Asked last: a siren that the condition moves is seen by the rules in a later step.
          return condition();
        },
        seconds);
  }
  bool AllGlide() const { return std::ranges::all_of(drivers, &RightOfWay::Driver::IsUsingTraffic); }
  static bool IsThrough(const vehicles::MortavinCar* car) {
    // Seen from the car, a crossing 30 m ahead has z = 30, and one 25 m behind has z = -25. That
    // holds whichever way it has turned off.
    return car->GetNode().ToLocal(kCrossing).z < -20;
  }

  // In km/h: the most that a car had with the person just before its bumper, until all are through.
  float FastestAtThePerson(float seconds) {
    // It also stays 0 if no car comes near people[0], so a test must ask as well whether the cars
    // got through.
    float fastest = 0;
    SecondsUntil(
        [&] {
          for (const auto* car : cars) {
            const Vec3 seen = car->GetNode().ToLocal(people[0].place);
            if (std::fabs(seen.z) < 2.8f && std::fabs(seen.x) < 1.3f)
              fastest = std::max(fastest, car->GetSpeed());
          }
          return std::ranges::all_of(cars, IsThrough);
        },
        seconds);
    return fastest;
  }
  // It drives on, but physics has it for two seconds or more.
  void KnockOutOfTraffic(size_t car) { cars[car]->Simulation()->PrepareImpact(false); }

  // Declared before trial and so destroyed after it, because the cars hold its address.
  vehicles::TrafficObservationProvider provider;
  vehicles::test::CarTrial trial{"bison"};
  RightOfWay rightOfWay{{kCrossing}};
  RoadManners manners;
  std::vector<RoadManners::Person> people;
  std::vector<Siren> sirens;
  int frames = 0;
  std::vector<std::shared_ptr<RightOfWay::Driver>> brains;
  std::vector<RightOfWay::Driver*> drivers;
  std::vector<vehicles::MortavinCar*> cars;
};

TEST_F(RightOfWayTest, QueuesFromAllFourSidesGetThroughWithoutLeavingTraffic) {
  for (float heading : {0.0f, 90.0f, 180.0f, 270.0f}) {
    Send(heading, kLeft, 50);
    Send(heading, kStraight, 75);
    Send(heading, kRight, 100);
  }
  // All must be in traffic first, or the next run would end at once on !AllGlide().
  ASSERT_LT(SecondsUntil([&] { return AllGlide(); }, 5), 4);
  SecondsUntil([&] { return !AllGlide() || std::ranges::all_of(cars, IsThrough); }, 50);
  EXPECT_TRUE(AllGlide());
  EXPECT_TRUE(std::ranges::all_of(cars, IsThrough));
}

TEST_F(RightOfWayTest, NobodyWaitsForOncomingTrafficThatGoesStraightOn) {
  Send(0, kStraight);
  Send(180, kStraight);
  SecondsUntil([&] { return cars[0]->GetSpeed() > 35 && cars[1]->GetSpeed() > 35; }, 8);
  // The run ends early if either car drops below 30 km/h, and then the first is not through yet.
  SecondsUntil([&] { return IsThrough(cars[0]) || cars[0]->GetSpeed() < 30 || cars[1]->GetSpeed() < 30; },
               10);
  EXPECT_TRUE(IsThrough(cars[0]));
}

TEST_F(RightOfWayTest, NobodyWaitsForEverForOneWhoDoesNotComeOn) {
  Send(0, kStraight, 25);
  ASSERT_LT(SecondsUntil([&] { return AllGlide(); }, 5), 4);
  // He has come first and now hardly moves, so his way through stays taken.
  drivers[0]->Motor()->ConfigureAmbientDriving(12, 0.01f);
  vehicles::MortavinCar& second = Send(90, kStraight, 37.5f);
  const float seconds = SecondsUntil([&] { return IsThrough(&second); }, 30);
  // The second has to wait out what is left of the other's turn of 10 s, and then must go without
  // him.
  EXPECT_GT(seconds, 10);
  EXPECT_LT(seconds, 20);
}

TEST_F(RightOfWayTest, ASirenGetsThroughWithWhoeverDrivesBeforeIt) {
  for (float from : {25.0f, 37.5f, 50.0f}) Send(90, kStraight, from);
  const vehicles::MortavinCar &first = Send(0, kLeft, 37.5f), &second = Send(0, kStraight, 50);
  sirens.resize(1);
  SecondsUntil(
      [&] {
        const engine::Node& car = second.GetNode();
        // The siren keeps 12 m behind the second car. At 36 km/h it does 10 m/s; when the car
        // stands it still has 4 m/s, so it never counts as parked.
        sirens[0] = {1, car.Position() - car.Forward() * 12,
                     car.Forward() * std::max(second.GetSpeed() / 3.6f, 4.0f)};
        return IsThrough(&first) && IsThrough(&second);
      },
      25);
  EXPECT_TRUE(AllGlide() && IsThrough(&second));
  // The middle one of the three that come across. The one before him is nearer to the crossing and
  // may have got over it first, so nothing is asked about him.
  EXPECT_FALSE(IsThrough(cars[1])) << "he lets the siren through";
  sirens.clear();
  SecondsUntil([&] { return IsThrough(cars[2]); }, 25);
  EXPECT_TRUE(AllGlide() && IsThrough(cars[2]));
}

TEST_F(RightOfWayTest, ACarThatPhysicsHasWaitsItsTurnAndStaysInItsQueue) {
  Send(0, kStraight, 25);
  ASSERT_LT(SecondsUntil([&] { return AllGlide(); }, 5), 4);
  drivers[0]->Motor()->ConfigureAmbientDriving(12, 0.01f);
  Send(90, kStraight, 37.5f);
  Send(90, kStraight, 50);
  ASSERT_LT(SecondsUntil([&] { return AllGlide(); }, 5), 4);
  // The comma yields false, so the run lasts its full 7 s, and both are knocked out anew in each
  // step, which keeps physics in charge of them throughout.
  SecondsUntil([&] { return KnockOutOfTraffic(1), KnockOutOfTraffic(2), false; }, 7);
  const Vec3 first = cars[1]->GetNode().Position() - kCrossing,
             second = cars[2]->GetNode().Position() - kCrossing;
  // Heading 90 leads along x, and the waiting line is 15 m before the middle.
  EXPECT_NEAR(first.x, -15, 2);
  EXPECT_NEAR(second.x, first.x - 8, 2.5f);
  // Still in his lane, 2.5 m beside the middle of the road: he has not tried to get round the car
  // before him.
  EXPECT_NEAR(second.z, -2.5f, 0.3f);
}

TEST_F(RightOfWayTest, AQueueLetsSomebodyCrossWithoutLeavingTraffic) {
  for (float from : {62.5f, 87.5f, 112.5f}) Send(0, kStraight, from);
  SecondsUntil([&] { return cars[0]->GetNode().Position().z > kCrossing.z - 40; }, 10);
  // He walks across the road at 1.2 m/s, from 6 m on one side of its middle to 6 m on the other in
  // 10 s.
  people.push_back({kCrossing + Vec3(6, 0, -10), {-1.2f, 0, 0}});
  EXPECT_TRUE(manners.IsCarComing(kCrossing + Vec3(8, 0, -15), kCrossing + Vec3(-6, 0, -15), true));
  // This line runs along x = 10, beside the road they drive on, so even standing cars, which count
  // here, do not matter.
  EXPECT_FALSE(manners.IsCarComing(kCrossing + Vec3(10, 0, -8), kCrossing + Vec3(10, 0, 6), false));
  EXPECT_EQ(FastestAtThePerson(20), 0);
  EXPECT_TRUE(AllGlide() && std::ranges::all_of(cars, IsThrough));
}

TEST_F(RightOfWayTest, WhoWillNotLeaveTheLaneIsEdgedPastAtLast) {
  Send(0, kStraight);
  // The middle of the lane is at x = 2.5, so he stands half a metre from it and never moves.
  people.push_back({kCrossing + Vec3(3, 0, -25), {}});
  EXPECT_EQ(FastestAtThePerson(14), 0);
  // This goes on where the 14 s ended. The car may now move beside him, but below 3.6 km/h, which
  // is 1 m/s.
  EXPECT_LT(FastestAtThePerson(25), 3.6f) << "a car fells people from 1 m/s on";
  EXPECT_TRUE(IsThrough(cars[0]));
}

}  // namespace
}  // namespace npc
