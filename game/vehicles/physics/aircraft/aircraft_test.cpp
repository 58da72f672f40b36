#include <gtest/gtest.h>

#include "engine/audio/audio.h"
#include "game/vehicles/physics/aircraft/helicopter_controller.h"
#include "game/vehicles/physics/aircraft/rotor_controller.h"
#include "game/vehicles/physics/aircraft/simple_air_plane_controller.h"
#include "game/vehicles/physics/craft_fixture.h"

namespace vehicles::test {
namespace {

using Helicopter = Trial<HelicopterController>;
using Plane = Trial<SimpleAirPlaneController>;

TEST(HelicopterTest, ClimbsToItsCeilingFliesTurnsAndLands) {
  Helicopter trial("dragonfly");
  Controls::Vertical = Controls::Horizontal = 1;  // the stick does nothing on the ground
  trial.Seconds(1);
  EXPECT_TRUE(trial.vehicle->IsGrounded());
  EXPECT_LT(Vec3::Distance(trial.Place(), {3, 1, 7}), 0.06f);

  Controls::ResetInput();
  Controls::VerticalAir = 1;
  EXPECT_NEAR(trial.SecondsUntil([&] { return trial.Place().y > 31; }), 3.5f, 0.5f);
  EXPECT_EQ(trial.vehicle->mainRotors.at(0)->RotorSpeed(), 1600);
  EXPECT_EQ(trial.vehicle->subRotors.at(0)->RotorSpeed(), 800);
  trial.Seconds(25);
  EXPECT_NEAR(trial.Place().y, 122.3f, 1);
  EXPECT_NEAR(trial.vehicle->GetMaximumHoverHeight(), 122.3f, 0.1f);

  Controls::Vertical = 1;
  trial.Seconds(20);
  EXPECT_NEAR(trial.Kmh(), 177.5f, 7.5f);
  Controls::Vertical = 0, Controls::Horizontal = 1;
  trial.Seconds(12);
  EXPECT_NEAR(trial.TurnRate(), 76, 5);

  Controls::Horizontal = 0, Controls::VerticalAir = 0;
  ASSERT_TRUE(trial.RunUntil([&] { return trial.vehicle->IsGrounded(); }, 20));
  trial.Seconds(3);
  EXPECT_GT(trial.Root().Up().y, 0.99f);
  EXPECT_LT(trial.Kmh(), 0.5f);
}

TEST(HelicopterTest, TakesOffAgainAfterAHardLanding) {
  for (double climb : {5.0, 15.0}) {
    for (float lever : {0.0f, -1.0f}) {
      SCOPED_TRACE(testing::Message() << climb << " s up, lever at " << lever);
      Helicopter trial("dragonfly");
      Controls::VerticalAir = 1;
      trial.Seconds(climb);
      Controls::VerticalAir = lever, Controls::Vertical = 1;
      ASSERT_TRUE(trial.RunUntil([&] { return trial.vehicle->IsGrounded(); }, 20));
      Controls::Vertical = 0;
      trial.Seconds(3);
      EXPECT_NEAR(trial.Place().y, 1, 0.05f);
      Controls::VerticalAir = 1;
      EXPECT_LT(trial.SecondsUntil([&] { return trial.Place().y > 10; }), 5);
    }
  }
}

TEST(HelicopterTest, APilotHoldsItsHeightByTheLiftInputUntilDamageTakesItsPower) {
  Helicopter trial("police_helicopter");
  trial.Root().SetPosition({0, 60, 0});
  trial.vehicle->PrepareFlight();
  auto hover = [&](double seconds) {
    trial.RunUntil([&] { return Controls::VerticalAir = trial.vehicle->GetLiftInput(0), false; }, seconds);
  };
  hover(5);
  EXPECT_NEAR(trial.Place().y, 60, 0.3f);

  trial.HurtTo(0.4f);
  hover(2);
  EXPECT_NEAR(trial.Place().y, 60, 0.4f);
  trial.HurtTo(0.2f);
  EXPECT_FLOAT_EQ(trial.vehicle->GetEngineForce(), 10);
  hover(3);
  EXPECT_LT(trial.Place().y, 55);

  trial.vehicle->SetInput(nullptr);
  EXPECT_EQ(trial.vehicle->GetEngineForce(), 0);
  EXPECT_FALSE(trial.vehicle->mainRotors[0]->IsEnabled());
}

TEST(HelicopterTest, TheResetPutsItBackOnItsSkids) {
  Helicopter trial("dragonfly");
  trial.Root().SetPose({0, 1.6f, 0}, Quat::FromEuler(0, 40, 170));
  Controls::ResetVehicle();
  trial.Seconds(2);
  EXPECT_GT(trial.Root().Up().y, 0.99f);
  EXPECT_NEAR(trial.Root().Rotation().Euler().y, 40, 2);
}

float PitchOf(const Plane& trial) { return std::asin(trial.Root().Forward().y) * engine::kRadToDeg; }
void HoldPitch(const Plane& trial, float degrees) {
  Controls::Vertical = engine::Clamp(PitchOf(trial) - degrees, -1.0f, 1.0f);
}

TEST(PlaneTest, TakesOffClimbsAndLandsWithoutABounce) {
  Plane trial("pelican");
  int landings = 0;
  trial.vehicle->OnLanding.Add([&] { ++landings, Controls::VerticalAir = 0; });
  const Vec3 start = trial.Place();
  float run = 0;
  Controls::VerticalAir = 1;
  trial.RunUntil(
      [&] {
        HoldPitch(trial, 15);
        if (trial.vehicle->IsGrounded()) run = trial.Place().z - start.z;
        return false;
      },
      7);
  EXPECT_LT(run, 20);
  EXPECT_GT(trial.Place().y, 50);
  EXPECT_NEAR(trial.Kmh(), 238, 2);
  EXPECT_EQ(trial.vehicle->State(), AirplaneState::Flying);

  Controls::VerticalAir = 0.4f;
  ASSERT_TRUE(
      trial.RunUntil([&] { return HoldPitch(trial, trial.Place().y > 6 ? -10 : -2), landings > 0; }, 40));
  Controls::Vertical = 0;
  float highest = 0;
  trial.RunUntil([&] { return highest = std::max(highest, trial.Place().y), false; }, 5);
  EXPECT_LT(highest, start.y + 0.35f);
  EXPECT_EQ(landings, 1);
  EXPECT_LT(trial.Kmh(), 1);
}

TEST(PlaneTest, ItsEngineIsHeardUntilItIsLeftOnTheGround) {
  Plane trial("pelican");
  const engine::AudioSource& sound = *trial.vehicle->engineSoundSource;
  Controls::VerticalAir = 0.1f;
  trial.Seconds(1);
  EXPECT_TRUE(sound.IsPlaying());
  EXPECT_GT(sound.volume, 0.1f);
  IVehicleInput* pilot = &Node::Create("Pilot").AddComponent<PlayerVehicleInput>();
  trial.vehicle->SetInput(nullptr);
  trial.Seconds(1);
  EXPECT_FALSE(sound.IsPlaying());

  trial.vehicle->SetInput(pilot);
  trial.Root().SetPosition({0, 30, 0});
  trial.vehicle->PrepareFlight(25);
  trial.Seconds(0.2);
  trial.vehicle->SetInput(nullptr);
  trial.Seconds(1);
  EXPECT_TRUE(sound.IsPlaying());
  trial.Seconds(15);
  EXPECT_FALSE(sound.IsPlaying());
}

TEST(PlaneTest, TaxisBackwardsWithTheRudderMirroredAndStaysWhereItIsLeft) {
  Plane trial("jet");
  Controls::VerticalAir = -0.05f, Controls::HorizontalAir = 0.5f;
  trial.Seconds(1);
  EXPECT_NEAR(Vec3::Dot(trial.Body().Velocity(), trial.Root().Forward()), -9, 0.3f);
  EXPECT_NEAR(engine::DeltaAngle(0, trial.Root().Rotation().Euler().y), -25, 2);
  trial.vehicle->SetInput(nullptr);
  trial.Seconds(3);
  EXPECT_LT(trial.Kmh(), 0.5f);
}

TEST(PlaneTest, TakenAgainAfterItWasLeftRollingItStands) {
  Plane trial("jet");
  Controls::VerticalAir = 0.2f;
  trial.Seconds(2);
  EXPECT_GT(trial.vehicle->GetSpeed(), 15);
  trial.vehicle->SetInput(nullptr);
  Controls::ResetInput();
  trial.Seconds(8);
  const Vec3 place = trial.Place();
  trial.vehicle->SetInput(&Node::Create("Player again").AddComponent<PlayerVehicleInput>());
  trial.Seconds(1);
  EXPECT_LT(Vec3::Distance(trial.Place(), place), 0.2f);
}

TEST(PlaneTest, AWreckStopsOnTheRunwayWithItsPilotInIt) {
  Plane trial("jet");
  Controls::VerticalAir = 0.15f;
  trial.Seconds(3);
  EXPECT_GT(trial.Kmh(), 40);
  trial.HurtTo(0);
  trial.Seconds(4);
  EXPECT_LT(trial.Kmh(), 1);
}

TEST(PlaneTest, RolledOverAnEdgeBeforeItCanFlyItFalls) {
  Plane trial("pelican");
  trial.Root().SetPosition({0, 20, 0});
  Controls::VerticalAir = 0.15f;
  trial.Seconds(1);
  EXPECT_LT(trial.Place().y, 16);
  trial.vehicle->SetInput(nullptr);
  Controls::ResetInput();
  trial.Seconds(10);
  const Vec3 place = trial.Place();
  EXPECT_LT(place.y, 2);
  trial.vehicle->SetInput(&Node::Create("Player again").AddComponent<PlayerVehicleInput>());
  trial.Seconds(1);
  EXPECT_TRUE(trial.vehicle->IsGrounded());
  EXPECT_LT(Vec3::Distance(trial.Place(), place), 0.2f) << "it stands";
}

TEST(PlaneTest, PutIntoTheAirWhileItRollsBackALittleItFliesOn) {
  Plane trial("pelican");
  trial.Root().SetPosition({0, 200, 0});
  trial.Body().SetVelocity({0, 0, -0.01f});
  trial.vehicle->PrepareFlight(40);
  Controls::VerticalAir = 0.6f;
  trial.Seconds(1);
  EXPECT_NEAR(trial.vehicle->GetSpeed(), 40, 1);
}

TEST(PlaneTest, FlownIntoAWallItFalls) {
  Plane trial("jet");
  track::AddSlab(engine::TheScenes().Active(), {{0, 0, 100}}, {60, 60, 4}, false, 0x706E74);
  trial.Root().SetPosition({0, 40, 0});
  trial.vehicle->PrepareFlight(60);
  Controls::VerticalAir = 1;
  trial.Seconds(2);
  EXPECT_LT(trial.Place().z, 100);
  trial.Seconds(5);
  EXPECT_LT(trial.Place().y, 3);
}

TEST(PlaneTest, DivenIntoTheGroundItComesDownOnItsWheelsAndFliesAgain) {
  for (const char* kind : {"pelican", "jet"}) {
    for (float pitch : {60.0f, 90.0f}) {
      SCOPED_TRACE(testing::Message() << kind << " " << pitch);
      Plane trial(kind);
      trial.Root().SetPose({0, 60, 0}, Quat::FromEuler(pitch, 0, 0));
      trial.vehicle->PrepareFlight(60);
      Controls::VerticalAir = 0.8f;
      trial.Seconds(3);
      Controls::VerticalAir = 0;
      trial.Seconds(2);
      EXPECT_GT(PitchOf(trial), -15);
      EXPECT_LT(trial.Kmh(), 5);
      Controls::VerticalAir = 1;
      trial.RunUntil([&] { return HoldPitch(trial, 15), false; }, 6);
      EXPECT_GT(trial.Place().y, 30);
    }
  }
}

TEST(PlaneTest, TheResetPutsItFromItsBackOntoItsWheels) {
  Plane trial("pelican");
  trial.Root().SetPose({0, 3, 0}, Quat::FromEuler(0, 40, 180));
  trial.Seconds(3);
  Controls::ResetVehicle();
  trial.Seconds(2);
  EXPECT_GT(trial.Root().Up().y, 0.99f);
  EXPECT_NEAR(trial.Place().y, 1.3f, 0.1f);
}

TEST(PlaneTest, FallsWhenTooSlowAndComesBackFromItsPoolAtRest) {
  Plane trial("jet");
  trial.Root().SetPosition({0, 300, 0});
  trial.vehicle->StartFlying(120);
  Controls::VerticalAir = 1;
  trial.Seconds(2);
  EXPECT_NEAR(trial.vehicle->GetSpeed(), 120, 0.5f);
  trial.vehicle->ResetMaxSpeed();
  Controls::VerticalAir = 0;
  trial.Seconds(6);
  EXPECT_GT(trial.Place().y, 297);
  trial.Seconds(2);
  EXPECT_LT(trial.Body().Velocity().y, -15);

  trial.vehicle->PrepareFlight(1000);
  trial.Frames(1);
  EXPECT_NEAR(trial.vehicle->GetSpeed(), 90, 0.5f);
  trial.Root().SetActive(false);
  trial.Root().SetPose({0, 1.3f, 0}, {});
  trial.Root().SetActive(true);
  trial.Seconds(1);
  EXPECT_LT(trial.Place().z, 0.1f);
}

}  // namespace
}  // namespace vehicles::test
