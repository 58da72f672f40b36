#include "game/scene/gameplay/time_scale_handler.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/testing/test_engine.h"
#include "game/core/time/time_scale_provider.h"
#include "game/scene/objects/pausable.h"

namespace scene {
namespace {

struct Screen : IPausable {
  bool isPaused = false;
  void Pause() override { isPaused = true; }
  void Resume() override { isPaused = false; }
  bool IsPaused() const override { return isPaused; }
};

TEST(TimeScaleHandlerTest, EndsPausesThatNobodyHolds) {
  engine::test::TestEngine running;
  core::TimeScaleProvider time;
  TimeScaleHandler handler(time);
  Screen screen;
  handler.Register(&screen);
  handler.Register(&screen);
  auto pass = [&](double seconds) {
    for (double t = 0; t < seconds; t += 0.1) {
      running.Frames(1, 0.1);
      handler.UpdateFrame();
    }
    return engine::TheClock().TimeScale();
  };
  pass(2.1);
  time.Pause();
  time.Pause();
  screen.Pause();
  EXPECT_EQ(pass(5), 0);
  screen.Resume();
  EXPECT_EQ(pass(2.1), 1);
  EXPECT_FALSE(time.Paused());

  screen.Pause();
  handler.Unregister(&screen);
  time.Pause();
  EXPECT_EQ(pass(2.1), 1);
  engine::TheClock().SetTimeScale(0.5f);  // slow motion is no pause
  EXPECT_EQ(pass(2.1), 0.5f);
}

}  // namespace
}  // namespace scene
