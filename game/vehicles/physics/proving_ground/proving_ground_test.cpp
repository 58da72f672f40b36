/*
 * Plays the proving ground through pretended touches, keys and device tilts, and judges by where
 * the car ends up and what the labels say. The fixture opens the scene and its menu, so that each
 * test can tap menu buttons straight away. The start is at the origin facing along z, so a growing
 * z means driving ahead and a growing x drifting right.
 */
#include <gtest/gtest.h>

#include "engine/app/run.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/testing/finger.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"
#include "game/vehicles/physics/proving_ground/follow_ai.h"
#include "game/vehicles/physics/proving_ground/stand_alone_input.h"
#include "game/vehicles/physics/proving_ground/vehicle_menu.h"

namespace vehicles {
namespace {

using engine::Node;
using engine::Vec3;

class ProvingGroundTest : public testing::Test {
 protected:
  ProvingGroundTest() {
    ::engine::OpenFirstScene("ProvingGround");
    // Gives the scene time to start and build its screen before the first tap.
    engine.Seconds(1);
    finger.Tap("OpenMenu");
    engine.Seconds(0.5);
  }
  static VehicleMenu& Menu() { return *::engine::TheScenes().Active().FindComponent<VehicleMenu>(); }
  // Looked up anew at each call, since the menu and Restart replace the car; don't keep the
  // reference across those.
  static Node& Car() { return *Menu().newVehicle; }
  static std::string Text(const char* name) {
    return ::engine::TheUi().FindElement(name)->Require<::engine::Label>().Text();
  }
  // Blocks until the time is up, so holding two pedals at once takes a second Finger.
  void Hold(const char* pedal, double seconds) {
    finger.Press(pedal);
    engine.Seconds(seconds);
    finger.Release();
  }

  ::engine::test::TestEngine engine;
  ::engine::test::Finger finger{engine};
};

TEST_F(ProvingGroundTest, EveryVehicleDrivesByTouchesAndByKeys) {
  for (size_t i = 0; i < Menu().vehicles.size(); ++i) {
    Hold("Throttle", 2);
    EXPECT_GT(Car().Position().z, 5) << Car().name;
    finger.Tap("Next vehicle");
    engine.Seconds(0.3);
  }
  ::engine::TheInput().Feed({.kind = ::engine::InputEvent::Kind::KeyDown, .key = ::engine::Key::S});
  engine.Seconds(3);
  EXPECT_LT(Car().Position().z, -10);
  EXPECT_EQ(Text("Gear"), "Gear: R");

  ::engine::Ref<Node> before = Car();
  // S is still down, so the new car may already be rolling back: hence -2 and not 0. The old
  // reference must have become empty.
  finger.Tap("Restart");
  engine.Seconds(0.5);
  EXPECT_TRUE(!before && Car().Position().z > -2);
}

TEST_F(ProvingGroundTest, ItTurnsOnTheSpotAndGoesSideways) {
  finger.Tap("Steering");
  EXPECT_EQ(Text("Preset"), "Skid Steering");
  ::engine::test::Finger thumb(engine, 2);
  // This second finger keeps Right held to the end of the test, through both kinds of steering.
  thumb.Press("Right");
  Hold("Throttle", 2);
  EXPECT_GT(Car().Require<VehicleParent>().localAngularVel.y, 0.5f);
  // It has turned, but stayed within 2 m of the start.
  EXPECT_LT(Car().Position().Flat().Length(), 2);

  finger.Tap("Steering");
  finger.Tap("Assists");  // they would turn it into the slide
  finger.Tap("To the start");
  Hold("Throttle", 5);
  // More than about 22 degrees off to the side, while the nose, checked below, stays within about
  // 18 degrees of straight ahead.
  EXPECT_GT(Car().Position().x, 0.4f * Car().Position().z);
  EXPECT_GT(Car().Position().z, 2);
  EXPECT_GT(Car().Forward().z, 0.95f);
}

TEST_F(ProvingGroundTest, ATiltedDeviceSteersWhicheverWayUpItIsHeld) {
  using enum ::engine::ScreenOrientation;
  const VehicleParent& car = Car().Require<VehicleParent>();
  Menu().touchControls->tilt.Pretend({-0.8f, -0.6f, 0});
  engine.Frames(2);
  EXPECT_FLOAT_EQ(car.steerInput, 0.6f);
  Hold("Throttle", 2);
  EXPECT_GT(Car().Forward().x, 0.3f);

  // A small turn back counts at once as a big one.
  Menu().touchControls->tilt.Pretend({-0.8f, -0.55f, -0.2f});
  engine.Frames(1);
  // Easing back by only 0.05, from 0.6 to 0.55, brings the steering down to 0.05 within a single
  // frame.
  EXPECT_NEAR(car.steerInput, 0.05f, 0.001f);
  EXPECT_FLOAT_EQ(car.pitchInput, 0.2f);

  ::engine::SetScreenOrientation(LandscapeRight);
  engine.Frames(2);
  // The same tilt now steers left, because the screen is the other way up.
  EXPECT_FLOAT_EQ(car.steerInput, -0.55f);
  ::engine::SetScreenOrientation(LandscapeLeft);

  finger.Tap("Tilt to steer");
  engine.Frames(2);
  EXPECT_EQ(car.steerInput, 0);
}

TEST_F(ProvingGroundTest, TheKeysStillWorkThePedalsWhileTiltSteers) {
  // Tilt steers by 0.3 here while W, and no touch pedal, gives the throttle.
  Menu().touchControls->tilt.Pretend({-0.8f, -0.3f, 0});
  ::engine::TheInput().Feed({.kind = ::engine::InputEvent::Kind::KeyDown, .key = ::engine::Key::W});
  engine.Seconds(2);
  EXPECT_GT(Car().Position().z, 4);
  EXPECT_GT(Car().Forward().x, 0.1f);
}

TEST_F(ProvingGroundTest, PitchCountsFromHowTheDeviceIsHeld) {
  const VehicleParent& car = Car().Require<VehicleParent>();
  auto pitchAt = [&](float tippedBack) {
    // Keeps the vector at length 1: tipped back by 0.6 it is (-0.8, 0, -0.6).
    Menu().touchControls->tilt.Pretend({-std::sqrt(1 - tippedBack * tippedBack), 0, -tippedBack});
    engine.Frames(2);
    return car.pitchInput;
  };
  // The first tilt counts as level, and later ones as the difference from it: 0.9 gives 0.3 and
  // 0.4 gives -0.2.
  EXPECT_EQ(pitchAt(0.6f), 0);  // as on a lap; else every jump would end on its nose
  EXPECT_NEAR(pitchAt(0.9f), 0.3f, 0.001f);
  EXPECT_NEAR(pitchAt(0.4f), -0.2f, 0.001f);

  finger.Tap("Tilt to steer");  // off and on again, he may hold it anew
  engine.Frames(2);
  finger.Tap("Tilt to steer");
  EXPECT_EQ(pitchAt(0.4f), 0);
}

TEST_F(ProvingGroundTest, TheChaseCarCatchesUpAndTheTaxiLaps) {
  Node& taxi = *::engine::TheScenes().Active().Find("taxi");
  finger.Tap("Chase car");
  finger.Tap("OpenMenu");
  Hold("Throttle", 4);
  // Standing still lets the pursuer close in.
  Hold("HandBrake", 15);
  Node& chaser = *::engine::TheScenes().Active().Find("police_car");
  EXPECT_LT(Vec3::Distance(chaser.Position(), Car().Position()), 13);
  // The fourth corner, with 1 m more than its radius of 25. It is 700 m from the taxi's start,
  // some 41 s at 17 m/s, of which about 20 have passed.
  EXPECT_TRUE(engine.RunUntil([&] { return Vec3::Distance(taxi.Position(), {-120, 0, -60}) < 26; }, 40));
}

}  // namespace
}  // namespace vehicles
