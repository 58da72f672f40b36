#include "game/state/modes/base_state.h"

#include <gmock/gmock.h>

#include "game/core/time/time_scale_provider.h"
#include "game/state/storage/fixture.h"

namespace state {
namespace {

using BaseStateTest = StateFixture;

TEST_F(BaseStateTest, KnowsItsTimesWithAndWithoutPauses) {
  BaseState object;
  std::string order;
  object.OnEnterStateEvent.Add([&] { order += object.IsActive() ? "E" : "?"; });
  object.OnEnterPrepareStateEvent.Add([&] { order += object.IsActive() ? "e" : "?"; });
  object.OnExitStateEvent.Add([&] { order += object.IsActive() ? "?" : "X"; });
  object.OnExitPrepareStateEvent.Add([&] { order += object.StateDuration() > 0 ? "x" : "?"; });
  Pass(10);
  object.OnEnterState();
  engine::TheClock().SetTimeScale(0);
  Pass(5);
  engine::TheClock().SetTimeScale(1);
  Pass(15);
  object.OnExitState();
  EXPECT_EQ(order, "eExX");
  EXPECT_FLOAT_EQ(object.StateEnterTime(), 10);
  EXPECT_FLOAT_EQ(object.StateDuration(), 15);
  EXPECT_FLOAT_EQ(object.StateDurationUnscaled(), 20);
  object.OnEnterState();
  EXPECT_FLOAT_EQ(object.StateDuration(), 15);  // the last visit's, until this one ends
}

TEST_F(BaseStateTest, GameTimeGoesOnWhenTheLastPauseIsReleased) {
  core::TimeScaleProvider provider;
  int pauses = 0, plays = 0, countSeen = -1;
  provider.OnBeforePauseEvent.Add([&] { ++pauses; });
  provider.OnPauseEvent.Add([&] { countSeen = provider.PauseCount(); });
  provider.OnPlayEvent.Add([&] { ++plays; });
  struct {
    char step;
    int count, countSeen, pauses, plays;
    float scale;
  } steps[] = {{'-', 0, -1, 0, 1, 1}, {'+', 1, 0, 1, 1, 0}, {'+', 2, 1, 2, 1, 0},
               {'-', 1, 1, 2, 1, 0},  {'-', 0, 1, 2, 2, 1}, {'+', 1, 0, 3, 2, 0},
               {'+', 2, 1, 4, 2, 0},  {'!', 0, 1, 4, 3, 1}, {'-', 0, 1, 4, 4, 1}};
  for (auto& step : steps) {
    if (step.step == '+') provider.Pause();
    if (step.step == '-') provider.Play();
    if (step.step == '!') provider.ForcePlay();
    EXPECT_EQ(provider.PauseCount(), step.count);
    EXPECT_EQ(countSeen, step.countSeen);
    EXPECT_EQ(provider.Paused(), step.count > 0);
    EXPECT_EQ(pauses, step.pauses);
    EXPECT_EQ(plays, step.plays);
    EXPECT_EQ(engine::TheClock().TimeScale(), step.scale);
  }
}

}  // namespace
}  // namespace state
