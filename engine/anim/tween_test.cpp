/*
 * Drives tweens through a test engine in steps of 0.1 s and checks the values they write, their
 * status and their callbacks. The fixture's To10 starts a linear tween from 0 to 10 into _value,
 * and Frames moves the time on; as the first frame only begins a tween, n frames make n - 1 steps.
 * The curves and SmoothDamp are plain functions and are checked without an engine.
 */
#include "engine/anim/tween.h"

#include <gtest/gtest.h>

#include "engine/anim/smooth.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"

namespace engine {
namespace {

struct Owner : Tracked {};

class TweenTest : public testing::Test {
 protected:
  // Linear ease is forced here, so that a test can work out the value from the time alone: 0.3 s
  // of a 1 s tween give 3.
  Tween To10(TweenOptions options) {
    options.ease = ease::Linear;
    return TheTweens().Float(&_owner, 0, 10, [this](float value) { _value = value; }, std::move(options));
  }
  void Frames(int count) { _engine.Frames(count, 0.1); }
  test::TestEngine _engine;
  Owner _owner;
  // Lies outside 0 to 10, so a value that was never written shows.
  float _value = -1;
};

TEST_F(TweenTest, RunsFromStartToEndAndCompletesOnce) {
  std::string heard;
  Tween tween = To10({.duration = 0.4f,
                      .delay = 0.15f,
                      .onStart = [&] { heard += 's'; },
                      .onComplete = [&] { heard += 'c'; }});
  Frames(2);  // the first one only begins
  EXPECT_EQ(tween.Status(), TweenStatus::Delayed);
  EXPECT_EQ(heard, "");
  Frames(1);
  EXPECT_TRUE(tween.IsRunning());
  // 0.2 s have passed now, 0.05 s beyond the delay: 0.05 / 0.4 of the way to 10 is 1.25.
  EXPECT_NEAR(_value, 1.25f, 0.01f);
  Frames(10);
  EXPECT_EQ(tween.Status(), TweenStatus::Finished);
  EXPECT_EQ(_value, 10);
  EXPECT_EQ(heard, "sc");
}

TEST_F(TweenTest, PausesWithGameTimeUnlessToldOtherwise) {
  Tween game = To10({.duration = 1}),
        menu = TheTweens().Run(nullptr, [](float) {}, {.duration = 0.3f, .unscaled = true});
  TheClock().SetTimeScale(0);
  Frames(6);
  // The start value was written, in place of -1, though the game's time stands still.
  EXPECT_EQ(_value, 0);
  EXPECT_TRUE(menu.IsOver());
  EXPECT_FALSE(game.IsOver());
}

TEST_F(TweenTest, StoppedOnesNeverCompleteAndEndTheirWaits) {
  int completed = 0;
  auto complete = [&] { ++completed; };
  Tween one = To10({.duration = 1, .onComplete = complete});
  Task<> end = one.End();
  Tween orphan;
  {
    Owner owner;
    orphan = TheTweens().Run(&owner, [](float) {}, {.duration = 1, .onComplete = complete});
  }
  Frames(1);
  EXPECT_EQ(orphan.Status(), TweenStatus::Cancelled);
  one.Stop();
  EXPECT_TRUE(end.IsDone());
  Tween last = To10({.duration = 1, .onComplete = complete});
  TheTweens().StopAll();
  Frames(20);
  EXPECT_EQ(last.Status(), TweenStatus::Stopped);
  EXPECT_EQ(completed, 0);
}

TEST_F(TweenTest, LoopsAndComesBack) {
  Tween tween = To10({.duration = 1, .loop = Loop::PingPong});
  Frames(14);  // 1.3 s
  // 0.3 s into the way back: 10 - 3 = 7. Ten frames later, at 2.3 s, the third pass has come to 3.
  EXPECT_NEAR(_value, 7, 0.01f);
  Frames(10);
  EXPECT_NEAR(_value, 3, 0.01f);
  EXPECT_TRUE(tween.IsRunning());
}

TEST_F(TweenTest, NodesMoveFromWhereTheyAreAfterTheDelay) {
  Node& node = Node::Create("Node");
  TweenLocalPosition(node, {10, 0, 0}, {.duration = 1, .delay = 0.2f, .ease = ease::Linear});
  node.SetLocalPosition({5, 0, 0});
  Frames(8);  // 0.5 s after the delay
  // The start is read when the delay is over, so the way runs from 5 to 10 and its middle is 7.5.
  EXPECT_NEAR(node.LocalPosition().x, 7.5f, 0.01f);
  TweenShake(node, {1, 2, 3}, {1, 1, 1}, {.duration = 0.5f});
  Frames(12);
  EXPECT_EQ(node.LocalPosition(), Vec3(1, 2, 3));
}

TEST(Ease, AllCurvesRunFromZeroToOne) {
  for (Ease curve :
       {ease::Linear, ease::In, ease::InStrong, ease::Out, ease::OutStrong, ease::InOut, ease::InOutStrong,
        ease::InBack, ease::OutBack, ease::InOutBack, ease::Spring, ease::Bounce, ease::Wobble}) {
    EXPECT_NEAR(curve(0), 0, 1e-5f);
    EXPECT_NEAR(curve(1), curve == ease::Wobble ? 0 : 1, 1e-5f);
    for (float t = 0; t < 1; t += 0.001f)
      EXPECT_LT(std::fabs(curve(t + 0.001f) - curve(t)), 0.05f);  // no jumps
  }
}

TEST(Smooth, ReachesItsTargetWithoutPassingItAtAnyFrameRate) {
  for (float delta : {0.001f, 0.016f, 0.1f, 0.5f}) {
    float value = 0, velocity = 0;
    for (float time = 0; time < 3; time += delta) {
      value = SmoothDamp(value, 10, velocity, 0.3f, delta);
      EXPECT_LE(value, 10.0f);
    }
    EXPECT_NEAR(value, 10, 0.01f);
  }
}

TEST_F(TweenTest, NeverTouchesAnOwnerThatIsGone) {
  int calls = 0;
  auto owner = std::make_unique<Owner>();
  Tween tween = TheTweens().Float(owner.get(), 0, 1, [&](float) { ++calls; }, {.duration = 1});
  owner.reset();
  // With the owner gone, Finish must end the tween without a call of the setter.
  tween.Finish();
  EXPECT_EQ(calls, 0);
  EXPECT_EQ(tween.Status(), TweenStatus::Cancelled);
}

}  // namespace
}  // namespace engine
