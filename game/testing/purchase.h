#pragma once
// Who buys with a test's finger says yes when he is asked whether it may be so dear.

#include "engine/engine.h"
#include "engine/testing/game_run.h"
#include "engine/ui/ui.h"
#include "game/core/screens/windows/yes_no_dialog.h"

namespace game::test {

inline void Buy(engine::test::GameRun& run, const char* button = "Buy") {
  run.Tap(button);
  run.Seconds(0.1);
  if (core::YesNoDialog::IsOpen()) run.Tap("Question/Yes");
}

// What he never had is shown to him in a window.
inline void BuyAtCounter(engine::test::GameRun& run) {
  Buy(run, "ShopMenu/Buy");
  run.Seconds(1);
  if (!engine::TheUi().FindElement("ReceiveItem")) return;
  run.Tap("ReceiveItem/Continue");
  run.Seconds(0.5);
}

}  // namespace game::test
