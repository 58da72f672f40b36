/*
 * Drives whole kit cars in a simulated scene and judges them by speed, place, lamps and sounds.
 * The driver is the set of shared Controls values, which stay as they are until a test changes
 * them, so each phase goes on from the state the last one left. The expected times follow from
 * constants in VehicleControl, ResetCar and PoliceLights and have to change with them.
 */
#include <gtest/gtest.h>

#include "engine/audio/audio.h"
#include "engine/render/effects.h"
#include "game/vehicles/physics/craft_fixture.h"
#include "game/vehicles/physics/kit_car/kit_car_features.h"
#include "game/vehicles/physics/kit_car/tov_car.h"

namespace vehicles::test {
namespace {

using KitCar = Trial<TovCar>;

TEST(KitCarTest, PullsAwayThroughItsGearsCornersStopsAndReverses) {
  for (auto [name, top] : {std::pair("lorry", 100.0f), std::pair("police_van", 130.0f)}) {
    SCOPED_TRACE(name);
    KitCar trial(name);
    const VehicleControl& control = trial.vehicle->vehicleControl;
    EXPECT_NEAR(trial.Place().y, 0.5f, 0.02f);
    Controls::Vertical = 1;
    EXPECT_LT(trial.SecondsUntil([&] { return trial.Kmh() > 95; }), 12);
    trial.Seconds(12);
    EXPECT_NEAR(trial.Kmh(), top, 2);
    EXPECT_GE(control.currentGear, 3);

    Controls::Horizontal = 1;
    float leastUpright = 1;
    // The comma makes the condition false each time, so this runs for the full 6 s and records the
    // worst lean on the way.
    trial.RunUntil([&] { return leastUpright = std::min(leastUpright, trial.Root().Up().y), false; }, 6);
    EXPECT_GT(leastUpright, 0.98f);
    EXPECT_GT(trial.TurnRate(), 15);
    Controls::Horizontal = 0;
    trial.Seconds(5);

    const Vec3 from = trial.Place();
    Controls::Vertical = -1;
    ASSERT_TRUE(trial.RunUntil([&] { return trial.Kmh() < 5; }));
    // The allowed distance grows with the square of the speed: about 56 m from 100 km/h and 94 m
    // from 130.
    EXPECT_LT(Vec3::Distance(from, trial.Place()), top * top / 180);
    EXPECT_TRUE(control.carLights.brakeLights.at(0)->IsEnabled());
    trial.Seconds(6);
    // The dot product gives the speed a sign, so this proves that the car goes backwards. 40 km/h
    // is 30 in the kit's unit.
    EXPECT_NEAR(Vec3::Dot(trial.Body().Velocity(), trial.Root().Forward()) * 3.6f, -40, 3);
    EXPECT_TRUE(control.carLights.reverseLights.at(0)->IsEnabled());
    // Pulling back now drives, since HandleReverse turned the throttle's sign round, so the brake
    // lights must be out.
    EXPECT_FALSE(control.carLights.brakeLights[0]->IsEnabled());
  }
}

TEST(KitCarTest, StandsStillOnAHillWithoutADriverAndSurvivesBrakingInItsFirstStep) {
  KitCar trial("lorry");
  track::AddSlab(trial.Root().GetScene(), {{50, 0, 0}, {}}, {20, 7, 100}, true, 0xE6A78C);
  TovCar& parked = trial.Add("lorry", {50, 3.7f, 50});
  TovCar& braking = trial.Add("lorry", {-50, 0, 0});
  // Without an input of its own this car would ignore Controls::Braking. The parked one gets none,
  // so only the engine's braking torque holds it on the slope.
  braking.SetInput(&Node::Create("Other").AddComponent<PlayerVehicleInput>());
  Controls::Braking = true;
  trial.Seconds(4);
  const Vec3 settled = parked.body.Position();
  trial.Seconds(60);
  EXPECT_LT(Vec3::Distance(settled, parked.body.Position()), 0.1f);
  EXPECT_LT(Vec3::Distance({-50, 0.5f, 0}, braking.body.Position()), 0.05f);
}

TEST(KitCarTest, AWreckRollsToAHaltAndDrivesAgainWhenItIsWhole) {
  KitCar trial("lorry");
  Controls::Vertical = 1;
  trial.Seconds(5);
  // The throttle stays down throughout: the wreck has to ignore it, and after ResetHealth the car
  // must pull away without any new input.
  trial.HurtTo(0);
  trial.Seconds(15);
  EXPECT_LT(trial.Kmh(), 1);
  trial.Health().ResetHealth();
  trial.Seconds(5);
  EXPECT_GT(trial.Kmh(), 30);
}

TEST(KitCarTest, AWallThatItHitsIsHeard) {
  KitCar trial("lorry");
  const auto& crash = trial.Root().Find("Crash")->Require<engine::AudioSource>();
  track::AddSlab(trial.Root().GetScene(), {trial.Place() + Vec3(0, -0.5f, 30), {}}, {20, 4, 4}, false,
                 0xE6A78C);
  Controls::Vertical = 1;
  EXPECT_TRUE(trial.RunUntil([&] { return crash.IsPlaying(); }, 6));
}

TEST(KitCarTest, AManualGearboxPassesThroughNeutralAndEveryChangeIsHeard) {
  KitCar trial("lorry");
  VehicleControl& control = trial.vehicle->vehicleControl;
  control.carSetting.automaticGear = false;
  // Gives the gear after the attempt, or "-" if no sound of a change was heard. The source is
  // stopped first, so a sound left from the last change cannot count.
  auto shift = [&](bool up, double after) {
    trial.Seconds(after);
    control.carSounds.switchGear->Stop();
    up ? control.ShiftUp() : control.ShiftDown();
    std::string gear = control.neutralGear        ? "N"
                       : control.currentGear == 0 ? "R"
                                                  : std::to_string(control.currentGear);
    return control.carSounds.switchGear->IsPlaying() ? gear : "-";
  };
  std::string seen;
  for (double after : {0.0, 0.9, 0.2, 1.1}) seen += shift(true, after);
  for (double after : {1.1, 0.14, 0.14, 0.14}) seen += shift(false, after);
  // Going up, the first change reaches neutral, the one 0.9 s later is refused as it needs 1 s,
  // and the next two give 1 and 2. Going down, 0.14 s is enough between 1, neutral and reverse,
  // and below reverse there is nothing.
  EXPECT_EQ(seen, "N-121NR-");
}

TEST(KitCarTest, TheBoostBurnsForTenSecondsAndNeedsFourToComeBack) {
  KitCar trial("lorry");
  const VehicleControl& control = trial.vehicle->vehicleControl;
  Controls::Vertical = 1, Controls::Shifting = true;
  // The charge first drops when the boost begins, which needs second gear and a speed above 50.
  ASSERT_TRUE(trial.RunUntil([&] { return control.powerShift < 100; }, 20));
  EXPECT_GT(control.speed, 50);
  // A charge of 100 burns at 10 a second.
  EXPECT_NEAR(trial.SecondsUntil([&] { return control.powerShift == 0; }), 10, 0.1f);
  trial.Seconds(1);
  EXPECT_FALSE(control.nitro.audio->IsPlaying());
  // It comes back at 5 a second and has to pass 20, which takes 4 s, and one of them is already
  // over.
  EXPECT_NEAR(trial.SecondsUntil([&] { return control.nitro.audio->IsPlaying(); }), 3, 0.15f);
}

TEST(KitCarTest, TheHornSwitchesThePoliceLightsAndTheResetWaitsTwoSeconds) {
  KitCar trial("police_van");
  const auto& police = trial.Root().Require<PoliceLights>();
  auto shown = [&] {
    return police.RedLights.at(0)->IsEnabled() ? 'r' : police.BlueLights.at(0)->IsEnabled() ? 'b' : '.';
  };
  Controls::ActivateHorn();
  std::string pattern;
  // Each frame is a little longer than a step of 0.05 s, so each one advances the pattern by one,
  // and the thirteenth is red again.
  for (int step = 0; step < 13; ++step) trial.Frames(1, 0.051), pattern += shown();
  EXPECT_EQ(pattern, "r.r.b.b.....r");
  EXPECT_TRUE(police.policeAudioSource->IsPlaying());
  Controls::ActivateHorn();
  EXPECT_EQ(shown(), '.');
  EXPECT_FALSE(police.policeAudioSource->IsPlaying());

  // Lays the car on its roof, asks for a reset and tells whether it stands upright two frames
  // later.
  auto rightsItself = [&](double after) {
    trial.Seconds(after);
    trial.Root().SetPose({0, 2, 0}, Quat::FromEuler(0, 0, 180));
    Controls::ResetVehicle();
    trial.Frames(2);
    return trial.Root().Up().y > 0.9f;
  };
  EXPECT_TRUE(rightsItself(1));
  // Too early after the reset that worked. A refused one does not restart the wait, so 0.2 s more
  // is enough.
  EXPECT_FALSE(rightsItself(1.8));
  EXPECT_TRUE(rightsItself(0.2));
}

}  // namespace
}  // namespace vehicles::test
