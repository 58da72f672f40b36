#include "engine/testing/bench.h"
#include "engine/testing/frame_times.h"
#include "engine/testing/game_run.h"
#include "engine/ui/ui.h"
#include "game/pets/upgrades/progression_screen_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/testing/street_ready.h"

namespace pets {
namespace {

// The longest frame while it opens at the pets: the page, its variants and steps, and the first model.
ENGINE_BENCH(upgrades_open) {
  engine::test::GameRun run;
  game::test::WaitForStreet(run);
  run.Seconds(20);  // the city has started
  engine::test::FrameTimes frames;
  run.engine.Frames(1, 1 / 60.0);
  scene::GamePlayHandler::Instance->EventMachine->FireProgressionScreenShown(
      {"game_screen", core::ProgressionTypes::Pet});
  run.engine.Frames(4, 1 / 60.0);
  if (!engine::TheUi().FindElement("Progression/Upgrade"))
    throw engine::InvalidOperation("The page does not show.");
  engine::test::Figure("upgrades_open", frames.Worst(), "ms");
}

}  // namespace
}  // namespace pets
