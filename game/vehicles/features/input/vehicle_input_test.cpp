#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/testing/finger.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/make.h"
#include "engine/ui/ui.h"
#include "game/core/screens/windows/yes_no_dialog.h"
#include "game/vehicles/features/input/player_vehicle_input.h"
#include "game/vehicles/features/input/vehicle_control_keyboard_view.h"
#include "game/vehicles/features/input/vehicle_control_ui_view.h"
#include "game/vehicles/features/input/vehicle_controls.h"

namespace vehicles {
namespace {

using engine::Key;
using engine::Node;
using Hub = VehicleInputSystem;

class VehicleInputTest : public testing::Test {
 protected:
  VehicleInputTest() { Hub::Init(); }
  void SetKey(Key key, bool down) {
    using Kind = engine::InputEvent::Kind;
    engine::TheInput().Feed({.kind = down ? Kind::KeyDown : Kind::KeyUp, .key = key});
    running.Frames(1);
  }
  engine::test::TestEngine running;
  Node& node = Node::Create("Controls");
};

TEST_F(VehicleInputTest, CommandsReachTheVehicleOnlyWhileThePlayersInputIsOn) {
  auto& input = node.AddComponent<PlayerVehicleInput>();
  std::vector<int> fired;
  input.FireExtraSecondary.Add([&](int type) { fired.push_back(type); });
  for (int type : {1, 2, 3}) {
    input.SetEnabled(type != 2);
    Hub::FireExtraSecondary(type);
  }
  EXPECT_EQ(fired, (std::vector{1, 3}));
}

TEST_F(VehicleInputTest, KeysLeaveAloneWhatAFingerHolds) {
  node.AddComponent<VehicleControlKeyboardView>();
  Hub::SetHorizontal(0.4f);
  Hub::SetShifting(true);
  SetKey(Key::S, true);
  SetKey(Key::W, true);
  EXPECT_EQ(Hub::Vertical, 1);
  SetKey(Key::W, false);
  EXPECT_EQ(Hub::Vertical, -1);
  SetKey(Key::S, false);
  EXPECT_EQ(Hub::Vertical, 0);
  EXPECT_EQ(Hub::Horizontal, 0.4f);
  EXPECT_TRUE(Hub::Shifting);
}

TEST_F(VehicleInputTest, AQuestionHasTheKeysUntilItIsAnswered) {
  node.AddComponent<VehicleControlKeyboardView>();
  SetKey(Key::W, true);
  EXPECT_EQ(Hub::Vertical, 1);
  Node& question = core::YesNoDialog::Ask({.title = "Get out?"}).GetNode();
  running.Frames(2);
  EXPECT_EQ(Hub::Vertical, 0);
  question.Destroy();
  running.Frames(2);
  EXPECT_EQ(Hub::Vertical, 1);
}

TEST_F(VehicleInputTest, OnlyTheFirstFreeFingerLooksAroundAndOnlyWhileItMoves) {
  node.AddComponent<VehicleControlUiView>();
  engine::make::Screen("Screen")
      .With(engine::make::HoldButton("Gas", "up").At(engine::Place::RightBottom))
      .Build();
  engine::test::Finger thumb(running, 1), look(running, 2), third(running, 3);
  running.Frames(1);
  thumb.Press("Gas");
  thumb.Slide({-200, 0});
  EXPECT_EQ(Hub::CameraDeltaY, 0);
  look.Press(engine::Vec2(300, 300));
  look.Slide({200, 0});
  EXPECT_LT(Hub::CameraDeltaY, -10);
  third.Press(engine::Vec2(500, 300));
  third.Slide({200, 0}, 0.6);
  EXPECT_NEAR(Hub::CameraDeltaY, 0, 0.01f);
}

TEST_F(VehicleInputTest, AGamepadLooksAroundWithItsRightStick) {
  node.AddComponent<VehicleControlUiView>();
  auto& pad = (engine::WindowListener&)(engine::TheInput());
  pad.OnPadStick(true, {1, 0});
  running.Seconds(0.3);
  EXPECT_LT(Hub::CameraDeltaY, -10);
  pad.OnPadStick(true, {});
  running.Seconds(0.5);
  EXPECT_NEAR(Hub::CameraDeltaY, 0, 0.01f);
}

TEST_F(VehicleInputTest, ATapBesideTheGunsButtonFiresIt) {
  engine::make::Screen("Screen")
      .With(engine::make::HoldButton("Gun", "fire").Center().Component<VehiclePedal>(Hub::SetSecondaryFire))
      .Build();
  running.Frames(1);
  engine::test::Finger thumb(running);
  const engine::Rect gun = engine::TheUi().FindElement("Gun")->Require<engine::Box>().ScreenRect();
  thumb.Press(engine::Vec2(gun.Right() + 10, gun.Center().y));
  EXPECT_FALSE(Hub::SecondaryFire) << "he may look round";
  thumb.Release();
  EXPECT_TRUE(Hub::SecondaryFire);
  running.Frames(1);
  EXPECT_FALSE(Hub::SecondaryFire);
}

TEST_F(VehicleInputTest, APlanesThrottleSnapsToIdleAndRunsBackAfterALanding) {
  auto& controls = node.AddComponent<VehicleControlUiView>();
  auto& throttle = node.AddComponent<PlaneControlUiView>();
  engine::make::Screen("Screen")
      .With(engine::make::Slider("Throttle", -0.2f, 1).Keep(throttle.planeSlider))
      .Build();
  throttle.Subscribe(nullptr, controls);
  for (auto [put, taken] : {std::pair(-0.15f, -0.15f), std::pair(-0.05f, 0.0f), std::pair(0.45f, 0.45f)}) {
    throttle.planeSlider->SetValue(put);
    EXPECT_EQ(Hub::VerticalAir, taken);
    EXPECT_EQ(throttle.planeSlider->Value(), taken);
  }
  throttle.ResetPlaneInputs();
  running.Seconds(0.1);
  for (float step : {0.35f, 0.25f, 0.15f, 0.05f, 0.0f}) {
    EXPECT_NEAR(Hub::VerticalAir, step, 0.001f);
    running.Seconds(0.2);
  }
}

}  // namespace
}  // namespace vehicles
