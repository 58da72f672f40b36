/*
 * Plays fingers, mouse, keys and a gamepad into a test engine and checks what arrives in
 * InputManager; the last test puts HealthManager through damage and healing. Input fed to the
 * engine takes effect when a frame runs, so feeding, running and checking take turns. The mouse
 * component sits on a node below the manager, because it looks for it among its parents. Every
 * test starts an engine of its own and carries nothing over.
 */
#include <gtest/gtest.h>

#include "engine/app/application.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/node.h"
#include "engine/testing/finger.h"
#include "engine/testing/test_engine.h"
#include "game/player/health/player_health.h"
#include "game/player/input/mouse_camera_input.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/input/touch_swipe_input.h"

namespace player {
namespace {

using engine::Node;
using engine::Vec2;

TEST(InputManagerTest, TellsOfAPressBeforeItHolds) {
  engine::test::TestEngine running;
  InputManager& input = Node::Create("Input").AddComponent<InputManager>();
  std::string seen;
  // The listeners write down the flag as they find it, so the string shows the order: still free
  // at the press, still held at the release.
  input.onCrouchInputDown.Add([&] { seen += input.Crouch ? "held " : "free "; });
  input.onCrouchInputUp.Add([&] { seen += input.Crouch ? "held " : "free "; });
  input.CrouchInputDown();
  EXPECT_TRUE(input.Crouch);
  input.CrouchInputUp();
  EXPECT_EQ(seen, "free held ");

  input.ThrowBodyInputDown();
  running.Seconds(2.5);
  input.ThrowBodyInputUp();
  EXPECT_NEAR(input.ThrowBodyDownDuration(), 2.5f, 0.001f);

  input.FireInputDown();
  input.SetMoveInput({0.3f, 1});
  input.SetMovementInversion(true);
  EXPECT_EQ(input.MoveInput(), Vec2(-0.3f, -1));
  // Raising the event by hand stands for losing the focus, which resets the input. The inversion
  // is still on, but makes no difference to zero.
  engine::TheApplication().OnFocus(false);
  EXPECT_FALSE(input.Fire);
  EXPECT_EQ(input.MoveInput(), Vec2());
}

TEST(TouchSwipeInputTest, OneFingerOnTheRightLooksAround) {
  engine::test::TestEngine running;
  Node& node = Node::Create("Input");
  InputManager& input = node.AddComponent<InputManager>();
  Node::Create("Swipe", &node).AddComponent<TouchSwipeInput>();
  engine::test::Finger left(running, 1), right(running, 2), other(running, 3);

  left.Press(Vec2(100, 300));
  // It ends at 1100, well to the right, and still does not turn him: what counts is where a finger
  // was put down.
  left.Slide({1000, 0}, 0.1);  // it came from the left
  EXPECT_EQ(input.CameraInput, Vec2());
  left.Release();

  right.Press(Vec2(900, 300));
  right.Slide({100, 50}, 0.2);
  // 100 pixels in 0.2 seconds, which is 12 frames, make 8.3 a frame, and 50 make 4.2. The axes
  // change places: sliding sideways arrives in y, sliding up or down in x.
  EXPECT_NEAR(input.CameraInput.y, 8.3f, 0.5f);  // pixels in a sixtieth of a second
  EXPECT_NEAR(input.CameraInput.x, 4.2f, 0.5f);
  other.Press(Vec2(800, 200));  // a second one changes nothing but rests there
  right.Slide({50, 0}, 0.02);
  EXPECT_LT(input.CameraInput.y, 10);
  other.Release();

  // The system takes the finger away: another one can look.
  engine::InputEvent cancel;
  cancel.kind = engine::InputEvent::Kind::TouchCancel;
  // The number that the finger called right was made with.
  cancel.finger = 2;
  engine::TheInput().Feed(cancel);
  // Time for the look to die down before it is compared with zero.
  running.Seconds(0.5);
  EXPECT_NEAR(input.CameraInput.Length(), 0, 0.001f);
  other.Press(Vec2(900, 300));
  other.Slide({100, 0}, 0.2);
  EXPECT_GT(input.CameraInput.y, 5);
}

// Adds up rate times frame time for the same 120 pixels at two frame rates. Fast, 30 frames of 4
// pixels are a rate of 4 for half a second, which is 2. Slow, 5 frames of 24 pixels in 0.1 seconds
// are again 4 in a sixtieth, and again 2.
TEST(TouchSwipeInputTest, TurnsAsFarOnASlowMachine) {
  float turns[2] = {};
  for (int slow : {0, 1}) {
    engine::test::TestEngine running;
    Node& node = Node::Create("Input");
    InputManager& input = node.AddComponent<InputManager>();
    Node::Create("Swipe", &node).AddComponent<TouchSwipeInput>();
    engine::test::Finger finger(running, 1);
    finger.Press(Vec2(900, 300));
    double frame = slow ? 0.1 : 1.0 / 60;
    auto step = [&](float x) {
      engine::InputEvent move;
      move.kind = engine::InputEvent::Kind::TouchMove;
      move.finger = 1;
      move.position = {x, 300};
      engine::TheInput().Feed(move);
      running.Frames(1, frame);
      turns[slow] += input.CameraInput.y * float(frame);
    };
    int count = slow ? 5 : 30;  // half a second
    for (int i = 1; i <= count; ++i) step(900 + 120.0f * float(i) / float(count));
    // The finger rests now; these frames collect whatever turning still follows its last move.
    for (int i = 0; i < 60; ++i) {
      running.Frames(1, frame);
      turns[slow] += input.CameraInput.y * float(frame);
    }
  }
  EXPECT_NEAR(turns[0], 2, 0.1f);
  EXPECT_NEAR(turns[1], turns[0], 0.1f);
}

TEST(MouseCameraInputTest, AClickIntoTheGameCapturesTheMouse) {
  engine::test::TestEngine running;
  Node& node = Node::Create("Input");
  InputManager& input = node.AddComponent<InputManager>();
  Node::Create("Swipe", &node).AddComponent<TouchSwipeInput>();
  Node::Create("Mouse", &node).AddComponent<MouseCameraInput>();
  auto feed = [](engine::InputEvent::Kind kind, Vec2 position, Vec2 delta = {}) {
    engine::InputEvent event;
    event.kind = kind;
    event.finger = engine::InputEvent::kMouse;
    event.position = position;
    event.delta = delta;
    engine::TheInput().Feed(event);
  };
  // Moves the mouse by 8 pixels in each of 20 frames and returns the look of the last one, when it
  // has had time to settle.
  auto look = [&] {
    for (int i = 0; i < 20; ++i) {
      feed(engine::InputEvent::Kind::MouseMove, {900, 300}, {8, 0});
      running.Frames(1);
    }
    return input.CameraInput.y;
  };
  // Before the first click the mouse is free, and moving it does not turn him.
  EXPECT_EQ(look(), 0);
  feed(engine::InputEvent::Kind::TouchDown, {900, 300});
  running.Frames(2);
  feed(engine::InputEvent::Kind::TouchUp, {900, 300});
  running.Frames(2);
  EXPECT_TRUE(engine::TheInput().IsMouseCaptured());
  EXPECT_NEAR(look(), 8 * 50 / 60.0f, 0.1f);
  // This clears the look but not the capture, so the same movement gives the same value again
  // without another click.
  input.ResetInput();  // something has carried him elsewhere
  EXPECT_NEAR(look(), 8 * 50 / 60.0f, 0.1f);
  engine::test::Finger finger(running, 1);  // his screen can be touched, too
  finger.Press(Vec2(900, 300));
  finger.Slide({60, 0});
  EXPECT_GT(input.CameraInput.y, 1);
  finger.Release();
  EXPECT_NEAR(look(), 8 * 50 / 60.0f, 0.1f);

  auto button = [&](engine::InputEvent::Kind kind, engine::Key key) {
    engine::TheInput().Feed({.kind = kind, .key = key});
    running.Frames(1);
  };
  button(engine::InputEvent::Kind::KeyDown, engine::Key::MouseLeft);
  button(engine::InputEvent::Kind::KeyDown, engine::Key::MouseRight);
  EXPECT_TRUE(input.Fire && input.Aim);
  // A time scale of 0 is enough for MouseCameraInput to lend the mouse to a screen and remember to
  // take it back.
  engine::TheClock().SetTimeScale(0);  // a screen opens
  running.Frames(1);
  EXPECT_FALSE(engine::TheInput().IsMouseCaptured());
  button(engine::InputEvent::Kind::KeyUp, engine::Key::MouseLeft);
  button(engine::InputEvent::Kind::KeyUp, engine::Key::MouseRight);
  // The releases arrive although time stands still and the mouse is free, because OnUpdate handles
  // them outside the conditions for a press.
  EXPECT_FALSE(input.Fire || input.Aim);
  engine::TheClock().SetTimeScale(1);
  running.Frames(1);
  // Captured again without a click, as the mouse was only lent.
  EXPECT_TRUE(engine::TheInput().IsMouseCaptured());

  // The second half of a double click that has closed the screen.
  button(engine::InputEvent::Kind::KeyDown, engine::Key::MouseLeft);
  // The press comes a few hundredths of a second after the screen had the mouse, within the 0.4
  // seconds in which a press is taken as meant for the screen.
  EXPECT_FALSE(input.Fire);
  button(engine::InputEvent::Kind::KeyUp, engine::Key::MouseLeft);
  // Longer than those 0.4 seconds, so the next press fires.
  running.Seconds(0.5);

  // A scene begins in the middle of a fight, and he lets go while he watches it.
  button(engine::InputEvent::Kind::KeyDown, engine::Key::MouseLeft);
  ASSERT_TRUE(input.Fire);
  // Switching off the parent disables the mouse component, which lets go of the trigger itself.
  // The button goes up while it is not updated, so without that Fire would still be true at the
  // end.
  node.SetActive(false);
  EXPECT_FALSE(engine::TheInput().IsMouseCaptured());
  button(engine::InputEvent::Kind::KeyUp, engine::Key::MouseLeft);
  node.SetActive(true);
  running.Frames(1);
  EXPECT_FALSE(input.Fire);
}

TEST(MouseCameraInputTest, AGamepadLooksAndFiresWithoutAMouse) {
  engine::test::TestEngine running;
  Node& node = Node::Create("Input");
  InputManager& input = node.AddComponent<InputManager>();
  Node::Create("Swipe", &node).AddComponent<TouchSwipeInput>();
  Node::Create("Mouse", &node).AddComponent<MouseCameraInput>();
  running.Seconds(0.5);
  auto& pad = (engine::WindowListener&)(engine::TheInput());  // as the window sees it
  pad.OnPadStick(true, {1, 0});
  pad.OnPadButton(101, true);
  running.Frames(1);
  EXPECT_GT(input.CameraInput.y, 5);
  // No click has captured the mouse: with a gamepad as the device the triggers count anyway.
  EXPECT_TRUE(input.Fire);
  pad.OnPadStick(true, {});
  pad.OnPadButton(101, false);
  running.Frames(1);
  // Exactly zero after a single frame: unlike a finger, the stick leaves no turning behind.
  EXPECT_EQ(input.CameraInput.y, 0);
  EXPECT_FALSE(input.Fire);
}

TEST(HealthManagerTest, CountsDamageAndHealing) {
  engine::test::TestEngine running;
  Node& node = Node::Create("Player");
  HealthManager& health = node.AddComponent<HealthManager>();
  std::string told;
  health.OnDamage.Add([&] { told += "hurt "; });
  health.OnHeal.Add([&] { told += "healed "; });
  health.OnDeath.Add([&] { told += "dead "; });
  // The steps build on each other, so their order matters: 100 less 30 is 70, the two blocked hits
  // leave it there, 20 more make 90, and the next 20 stop at 100. A hit on somebody already dead
  // tells nothing, and SetHealth keeps 250 down to 100 and -5 up to 0.
  struct {
    std::function<void()> work;
    int health;
    const char* told;
  } steps[] = {
      {[&] { health.Damage(30, &node); }, 70, "hurt "},
      {[&] { health.SetPaused(true), health.Damage(30, nullptr), health.SetPaused(false); }, 70, ""},
      {[&] { health.SetDamageProtection(true), health.Damage(30, nullptr); }, 70, ""},
      {[&] { health.SetDamageProtection(false), health.Heal(20); }, 90, "healed "},
      {[&] { health.Heal(20); }, 100, "healed "},
      {[&] { health.Damage(150, nullptr); }, 0, "hurt dead "},
      {[&] { health.Damage(10, nullptr); }, 0, ""},
      {[&] { health.SetHealth(250); }, 100, "healed "},
      {[&] { health.SetHealth(-5); }, 0, "healed "},
  };
  for (auto& step : steps) {
    // Emptied before each step, so that the text holds the events of that step alone, in their
    // order.
    told.clear();
    step.work();
    EXPECT_EQ(health.Health(), step.health);
    EXPECT_EQ(told, step.told);
  }
  // Help in the last moment.
  health.Heal();
  // This listener heals in the middle of Damage. The hit would kill him, but the 10 points arrive
  // before death is decided, so no "dead" may follow.
  health.OnDamage.Add([&] { health.Heal(10); });
  told.clear();
  health.Damage(100, nullptr);
  EXPECT_EQ(told, "hurt healed ");
}

}  // namespace
}  // namespace player
