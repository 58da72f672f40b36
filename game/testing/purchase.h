#pragma once
// Who buys with a test's finger says yes when he is asked whether it may be so dear.

#include "engine/testing/game_run.h"
#include "game/core/screens/windows/yes_no_dialog.h"

namespace game::test {

inline void Buy(engine::test::GameRun& run, const char* button = "Buy") {
  run.Tap(button);
  run.Seconds(0.1);
  if (core::YesNoDialog::IsOpen()) run.Tap("Question/Yes");
}

}  // namespace game::test
