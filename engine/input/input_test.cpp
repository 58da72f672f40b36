/*
 * Checks how queued events turn into touch phases, key edges and axes over several frames. Each
 * test has its own engine, feeds events through the two Feed helpers or the window's listener
 * calls, lets frames pass, and reads the result from TheInput(). Fed events show only after a
 * frame has run, so the expectations come after Phases or Frames.
 */
#include "engine/input/input.h"

#include <gtest/gtest.h>

#include "engine/app/application.h"
#include "engine/engine.h"
#include "engine/testing/test_engine.h"

namespace engine {
namespace {

class InputTest : public testing::Test {
 protected:
  void Feed(InputEvent::Kind kind, Vec2 at, int64_t finger = 1) {
    InputEvent event;
    event.kind = kind;
    event.finger = finger;
    event.position = at;
    TheInput().Feed(event);
  }
  void Feed(Key key, bool down) {
    InputEvent event;
    event.kind = down ? InputEvent::Kind::KeyDown : InputEvent::Kind::KeyUp;
    event.key = key;
    TheInput().Feed(event);
  }
  // Runs one frame and then writes each touch as its number and a letter for its phase, so "0M1S"
  // is touch 0 moved and touch 1 at rest. Every call moves time on, even within an expectation.
  // The letters must keep the order of the TouchPhase values.
  std::string Phases() {
    _engine.Frames(1, 0.02);
    std::string phases;
    for (const Touch& touch : TheInput().Touches())
      phases += std::to_string(touch.id) + "BMSEC"[int(touch.phase)];
    return phases;
  }
  test::TestEngine _engine;
};

TEST_F(InputTest, EveryTouchShowsItsBeginAndItsEnd) {
  using Kind = InputEvent::Kind;
  Feed(Kind::TouchDown, {10, 10});
  Feed(Kind::TouchMove, {20, 10});
  Feed(Kind::TouchUp, {20, 10});  // all within one frame
  EXPECT_EQ(Phases(), "0B");
  EXPECT_EQ(Phases(), "0M");
  EXPECT_EQ(Phases(), "0E");
  EXPECT_EQ(Phases(), "");

  Feed(Kind::TouchDown, {0, 0}, 5);
  Feed(Kind::TouchDown, {50, 50}, 6);
  EXPECT_EQ(Phases(), "0B1B");
  Feed(Kind::TouchMove, {3, 0}, 5);
  Feed(Kind::TouchMove, {7, 1}, 5);
  EXPECT_EQ(Phases(), "0M1S");
  EXPECT_EQ(TheInput().Touches()[0].delta, Vec2(7, 1));
  Feed(Kind::TouchUp, {7, 1}, 5);
  // The lift comes in the same place and in a frame without a move, so it is not held back.
  EXPECT_EQ(Phases(), "0E1S");
  EXPECT_EQ(Phases(), "1S");
  Feed(Kind::TouchDown, {0, 0}, 9);
  // Touch 1 keeps its place at the front of the list, and the new one takes the freed 0.
  EXPECT_EQ(Phases(), "1S0B");  // numbers are used again
}

TEST_F(InputTest, ASwipeWithinSlowFramesKeepsAllOfItsWay) {
  using Kind = InputEvent::Kind;
  Feed(Kind::TouchDown, {100, 10});
  Feed(Kind::TouchMove, {160, 10});
  Feed(Kind::TouchMove, {220, 10});
  EXPECT_EQ(Phases(), "0B");
  EXPECT_EQ(TheInput().Touches()[0].position, Vec2(100, 10));
  EXPECT_EQ(Phases(), "0M");
  // Both held moves arrive in one frame: 60 + 60 = 120.
  EXPECT_EQ(TheInput().Touches()[0].delta, Vec2(120, 0));
  Feed(Kind::TouchMove, {250, 10});
  Feed(Kind::TouchUp, {250, 10});
  EXPECT_EQ(Phases(), "0M");
  EXPECT_EQ(TheInput().Touches()[0].delta, Vec2(30, 0));
  EXPECT_EQ(Phases(), "0E");
}

TEST_F(InputTest, LosingTheFocusLetsGoOfEverything) {
  Feed(InputEvent::Kind::TouchDown, {10, 10});
  Feed(Key::W, true);
  EXPECT_EQ(Phases(), "0B");
  EXPECT_EQ(TheInput().Axis("Vertical"), 1);
  // Clear only queues the ends, so they show after the next frame.
  TheApplication().OnFocus(false);
  EXPECT_EQ(Phases(), "0C");
  EXPECT_TRUE(TheInput().WentUp(Key::W));
  EXPECT_EQ(TheInput().Axis("Vertical"), 0);
  EXPECT_EQ(Phases(), "");
}

TEST_F(InputTest, ActionsAnswerToAnyOfTheirKeys) {
  Feed(Key::Space, true);
  Feed(Key::Space, false);  // a short press within one frame is not lost
  _engine.Frames(1, 0.02);
  EXPECT_TRUE(TheInput().WentDown("Jump") && TheInput().WentUp("Jump"));
  EXPECT_FALSE(TheInput().IsDown("Jump"));
  _engine.Frames(1, 0.02);
  EXPECT_FALSE(TheInput().WentDown("Jump"));
  Feed(Key::Left, true);
  Feed(Key::D, true);
  _engine.Frames(1, 0.02);
  // One key for each direction: they cancel out.
  EXPECT_EQ(TheInput().Axis("Horizontal"), 0);
}

TEST_F(InputTest, TheCapturedMouseSwipesOnTheRightHalf) {
  TheInput().SetMouseCaptured(true);
  EXPECT_EQ(Phases(), "0B");
  InputEvent move;
  move.kind = InputEvent::Kind::MouseMove;
  move.delta = {12, -3};
  TheInput().Feed(move);
  EXPECT_EQ(Phases(), "0M");
  EXPECT_EQ(TheInput().Touches()[0].delta, Vec2(12, -3));
  EXPECT_GT(TheInput().Touches()[0].position.x, 640);
  EXPECT_EQ(Phases(), "0S");
  TheInput().SetMouseCaptured(false);
  EXPECT_EQ(Phases(), "0E");
  EXPECT_EQ(Phases(), "");
}

TEST_F(InputTest, WhoTouchesTheScreenHasNoMouseUntilHeMovesItAgain) {
  // WindowListener is a private base, so a static_cast would not be allowed here; the C-style cast
  // is.
  auto& window = (WindowListener&)(TheInput());
  window.OnMouseMove({5, 5}, {1, 0});
  _engine.Frames(1);
  EXPECT_TRUE(TheInput().HasMouse());
  Feed(InputEvent::Kind::TouchDown, {10, 10});
  _engine.Frames(1);
  EXPECT_FALSE(TheInput().HasMouse());
  window.OnMouseMove({6, 5}, {1, 0});
  _engine.Frames(1);
  EXPECT_TRUE(TheInput().HasMouse());
}

TEST_F(InputTest, AButtonTappedWithinOneFrameComesUpAgain) {
  auto& window = (WindowListener&)(TheInput());  // as the window sees it
  window.OnPadButton(0, true);
  // The press is still in the queue and IsDown says no; the release gets through because
  // OnPadButton looks at the queue as well.
  window.OnPadButton(0, false);
  _engine.Frames(1);
  EXPECT_TRUE(TheInput().WentDown(Key::PadSouth));
  EXPECT_TRUE(TheInput().WentUp(Key::PadSouth));
  EXPECT_FALSE(TheInput().IsDown(Key::PadSouth));
}

}  // namespace
}  // namespace engine
