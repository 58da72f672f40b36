// How the cars drive. tools/trials/car_trials prints all figures for all of them.

#include <gtest/gtest.h>

#include "engine/render/trail.h"
#include "engine/scene/scene.h"
#include "game/testing/vehicles/car_trial.h"
#include "game/testing/vehicles/touch_trial.h"
#include "game/vehicles/physics/dynamics/drivetrain/motor.h"
#include "game/vehicles/physics/dynamics/stunts/stunt_detect.h"
#include "game/vehicles/physics/dynamics/surfaces/ground_surface.h"
#include "game/vehicles/physics/dynamics/surfaces/spike_strip.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"
#include "game/vehicles/physics/proving_ground/track.h"

namespace vehicles {
namespace {

using engine::Vec3;
using test::CarTrial;
using test::TouchTrial;
using Controls = VehicleInputSystem;

// Takes the value once, which matters because most values here are whole test drives, and prints
// it on failure. Both limits are allowed; NaN fails.
#define EXPECT_WITHIN(value, least, most)                                                \
  do {                                                                                   \
    float measured = (value);                                                            \
    EXPECT_TRUE(measured >= (least) && measured <= (most)) << #value " is " << measured; \
  } while (false)

// By touches on the proving ground, at the step of each frame rate.
class HandlingTest : public testing::TestWithParam<float> {
 protected:
  // A new trial at every call, so that no measurement starts with the speed, heat or damage of the
  // one before.
  static TouchTrial Fresh(const char* name = "marlin") { return TouchTrial(name, GetParam()); }
};
// 50 and 60 steps a second: a car must keep the same limits at both.
INSTANTIATE_TEST_SUITE_P(Steps, HandlingTest, testing::Values(0.02f, 1 / 60.0f));

TEST_P(HandlingTest, EachReachesWhatTheShopPromises) {
  struct Promise {
    const char* name;
    float seconds, top;
  };
  // The scooter's 0 skips the sprint, as its top speed of 87 never gets to 100. For the marlin the
  // limits are 7.5 s give or take 0.75, a top speed of 160 give or take 8, and at least 192 in the
  // second run.
  for (auto [name, seconds, top] : {Promise{"pico", 10, 130},
                                    {"marlin", 7.5f, 160},
                                    {"mule", 12, 120},
                                    {"bison", 7, 170},
                                    {"comet", 4, 260},
                                    {"sundae", 4.4f, 220},
                                    {"duchess", 6.7f, 185},
                                    {"sandhopper", 3.9f, 190},
                                    {"nightjar", 3.7f, 270},
                                    {"police_car", 6, 180},
                                    {"wasp", 5, 190},
                                    {"scooter", 0, 87}}) {
    SCOPED_TRACE(name);
    TouchTrial trial = Fresh(name);
    if (seconds > 0) EXPECT_NEAR(trial.SecondsTo(100), seconds, seconds * 0.1f);
    EXPECT_NEAR(trial.TopSpeed(false), top, top * 0.05f);
    EXPECT_GE(trial.TopSpeed(true), top * 1.2f);
  }
}

// Every figure comes from a car of its own. Most have a lower limit too, so braking too hard or
// rolling out too soon fails just as the opposite does.
TEST_P(HandlingTest, BrakesReversesClimbsAndGetsOffItsRoof) {
  EXPECT_WITHIN(Fresh().BrakingDistance(100), 20, 26);
  EXPECT_WITHIN(Fresh().SecondsToRollOut(20), 5, 8);
  EXPECT_WITHIN(Fresh().ReverseSpeed(), 35, 47);
  EXPECT_WITHIN(Fresh("wasp").ReverseSpeed(), 35, 47);
  EXPECT_GT(Fresh("mule").HillClimb(20), 15);
  EXPECT_LT(Fresh().SecondsOffItsRoof(), 2);
  EXPECT_LT(Fresh().Creep(60), 0.05f);
}

TEST_P(HandlingTest, CornersFlatAndNeverSpinsByItself) {
  TouchTrial::Circle slow = Fresh().FullLock(50), fast = Fresh().FullLock(100);
  EXPECT_WITHIN(slow.radius, 14, 17);
  EXPECT_WITHIN(fast.radius, 50, 65);
  // The lower limit matters as well: a body that doesn't lean at all fails.
  EXPECT_WITHIN(fast.lean, 0.5f, 4);
  EXPECT_LT(Fresh("comet").FullLock(0).slide, 10);
  EXPECT_LT(Fresh("wasp").FullLock(0).slide, 10);
}

TEST_P(HandlingTest, TheHandBrakeMakesADriftThatScoresAndLeavesMarks) {
  TouchTrial trial = Fresh();
  engine::TheScenes().Active().Find("taxi")->Destroy();  // it leaves marks of its own
  Motor& motor = *trial.Chassis().engine;
  // Emptied first, so that what is in it after the turn was gained on the way.
  motor.boost = 0;
  // Looks for a ribbon anywhere in the scene, not just behind this car, which is why no other car
  // may leave one.
  auto hasMarks = [] { return engine::TheScenes().Active().FindComponent<engine::Ribbon>() != nullptr; };
  // The turn runs inside the count: its own result must lie within 90 to 115, and the whole of it
  // must score as exactly one stunt.
  EXPECT_EQ(trial.CountStunts([&] { EXPECT_WITHIN(trial.HandBrakeTurn(80), 90, 115); }), 1);
  EXPECT_GT(motor.boost / motor.maxBoost, 0.03f);
  EXPECT_TRUE(hasMarks());
  // Marks are not kept for good: 12 s later none may be left.
  trial.Run(12);
  EXPECT_FALSE(hasMarks());
}

TEST_P(HandlingTest, TakesKerbsAndLandsJumps) {
  // Pairs of speed and yaw: slowly and straight, at an angle of 70, and fast and straight. None
  // may cost 3 or more of the speed or turn the car by 1 or more.
  for (auto [speed, yaw] : {std::pair(10.0f, 0.0f), {50.0f, 70.0f}, {100.0f, 0.0f}}) {
    TouchTrial::Jolt jolt = Fresh().OverKerb(speed, yaw);
    EXPECT_TRUE(jolt.speedLost < 3 && jolt.turned < 1)
        << speed << ": " << jolt.speedLost << ", " << jolt.turned;
  }
  // One ramp and one set of limits for light and heavy cars and for those on two wheels, so none
  // may fly much further than another or come down turned.
  for (const char* name : {"pico", "marlin", "mule", "comet", "wasp", "scooter"}) {
    SCOPED_TRACE(name);
    TouchTrial::Jump jump = Fresh(name).OverRamp(80, 8, 2);
    EXPECT_WITHIN(jump.length, 25, 32);
    EXPECT_GT(jump.landingSpeed, 70);
    EXPECT_NEAR(jump.turned, 0, 3);
  }
  TouchTrial spinner = Fresh();
  EXPECT_GE(spinner.CountStunts([&] { spinner.OverRamp(110, 14, 5, 1), spinner.Run(3); }),
            2);  // the jump and the spin; a drift may follow
  EXPECT_EQ(spinner.CountStunts([&] { VehicleInputSystem::ResetVehicle(), spinner.Run(2); }), 0)
      << "dropping from where the reset lifts it is no jump";
}

TEST(CarKindsTest, EachDrivesRoundACornerAndStandsWhenItIsLeft) {
  for (const char* name : {"buggy", "wasp", "scooter", "skimmer", "tank", "bison_with_trailer"}) {
    SCOPED_TRACE(name);
    CarTrial trial(name);
    // Up().y is 1 when upright, so this starts at the most it can be and keeps the worst tilt of
    // the drive.
    float lowest = 1;
    // Gives the seconds it took, at most 30. The comma operator holds the speed and notes the tilt
    // at every step, and only done() decides when to stop.
    auto driveUntil = [&](const std::function<bool()>& done) {
      return trial.RunUntil(
          [&] { return trial.HoldSpeed(40), lowest = std::min(lowest, trial.Root().Up().y), done(); }, 30);
    };
    // Less than 30 means that it got there and the time didn't simply run out.
    EXPECT_LT(driveUntil([&] { return trial.Body().Position().z > 200; }), 30);
    Controls::Horizontal = 1;
    EXPECT_LT(driveUntil([&] { return trial.Heading() > 90; }), 4);
    // 0.85 is a tilt of about 32 degrees.
    EXPECT_GT(lowest, 0.85f);
    // Only a car that tows something gets these checks: the trailer must still be at its distance
    // and within about 18 degrees of upright.
    if (engine::Node* trailer = trial.car->vehicle->newTow.Get()) {
      EXPECT_NEAR(Vec3::Distance(trailer->Position(), trial.Root().Position()), 4.6f, 0.4f);
      EXPECT_GT(trailer->Up().y, 0.95f);
    }

    // The controls are static, so the steering set above would otherwise last through the braking.
    Controls::ResetInput();
    Controls::Braking = true;
    trial.RunUntil([&] { return trial.car->GetSpeed() < 1; }, 10);
    // Leaving the car is what lets it go over to its parked state. It has 3 s to settle before its
    // place is noted, then may move less than 0.05 in a minute.
    trial.car->SetInput(nullptr);
    trial.Run(3);
    Vec3 parked = trial.Body().Position();
    trial.Run(60);
    EXPECT_EQ(trial.car->Simulation()->Mode(), VehicleSimulationMode::PassivePhysics);
    EXPECT_LT(Vec3::Distance(parked, trial.Body().Position()), 0.05f);
    EXPECT_GT(trial.Root().Up().y, 0.9f);
  }
}

// Within 5% either way, as for the other cars' top speeds.
TEST(CarKindsTest, TheTankAndTheHoverCarReachTheirSpeeds) {
  EXPECT_NEAR(CarTrial("tank").TopSpeed(false), 50, 2.5f);
  EXPECT_NEAR(CarTrial("skimmer").TopSpeed(false), 150, 7.5f);
}

TEST(CarKindsTest, NitroLastsEightSecondsAndWantsANewPress) {
  CarTrial trial("marlin");
  Controls::Shifting = true;  // which is full throttle too
  // RunUntil gives the seconds passed, so this is how long a full charge lasts with the button
  // held.
  EXPECT_NEAR(trial.RunUntil([&] { return trial.car->GetPowerShift() == 0; }, 20), 8, 0.2f);
  trial.Run(0.1f);
  // Refilled while the button is still down: half a second later it must be untouched, and only
  // letting go and pressing again may use it.
  trial.car->ResetNitro();
  trial.Run(0.5f);
  EXPECT_EQ(trial.car->GetPowerShift(), 100);
  Controls::Shifting = false;
  trial.Run(0.1f);
  Controls::Shifting = true;
  trial.Run(0.5f);
  EXPECT_LT(trial.car->GetPowerShift(), 100);
}

TEST(CarKindsTest, HeldAtTheStartItRevsAndStays) {
  CarTrial trial("comet");
  // The lock must hold the car, not the motor: at full throttle the speed stays under 0.5 while
  // the revs pass 5000.
  trial.car->SetMovementLocked(true);
  Controls::Vertical = 1;
  trial.Run(2);
  EXPECT_LT(trial.car->GetSpeed(), 0.5f);
  EXPECT_GT(trial.car->GetMotorRpm(), 5000);
}

TEST(TiresTest, SpikesFlattenThemAndDrivingOnTearsThemOff) {
  CarTrial trial("marlin");
  trial.Cruise(100);
  // The strip lies 10 ahead along z, the way the car is cruising, so it is crossed soon after the
  // throttle opens.
  AddSpikeStrip(trial.Root().GetScene(), {trial.Body().Position().Flat() + Vec3(0, 0, 10)}, 6);
  Controls::Vertical = 1;
  trial.Run(1.5f);
  // First stage: every tyre has lost pressure but is still on. The 4 s of driving that follow must
  // tear off all of them.
  for (const Wheel* wheel : trial.car->vehicle->wheels)
    EXPECT_TRUE(wheel->tirePressure < 0.6f && !wheel->popped);
  trial.Run(4);
  for (const Wheel* wheel : trial.car->vehicle->wheels) EXPECT_TRUE(wheel->popped);
  // On bare rims the car must still move, but slower than the 160 it reaches on tyres.
  EXPECT_WITHIN(trial.TopSpeed(false), 40, 125);
}

TEST(TiresTest, SandGripsLessThanRoad) {
  CarTrial trial("marlin");
  int sand = GroundSurfaceMaster::surfaceTypesStatic->IndexOf("Sand");
  track::AddPlain(trial.Root().GetScene(), {-50, 20, 100, 300}, 0xF0DDA8, 0.02f)
      .AddComponent<GroundSurfaceInstance>(sand);
  // On the road the same car needs 20 to 26 from this speed, so the two ranges don't overlap.
  EXPECT_WITHIN(trial.BrakingDistance(100), 29, 38);
}

}  // namespace
}  // namespace vehicles
