/*
 * Measures in milliseconds how long the collections book takes to open over the main menu, with
 * one frame after the call included.
 */
#include "engine/testing/bench.h"
#include "engine/testing/game_run.h"
#include "engine/ui/ui.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/profile/collections_provider.h"

namespace profile {
namespace {

ENGINE_BENCH(collections_open) {
  engine::test::GameRun run;
  core::BeginInMenu();
  run.WaitForScene("MainMenu");
  // Lets the menu settle, so that its start doesn't weigh on the figure.
  run.Seconds(2);
  CollectionsProvider& book = *core::ProviderContainer::Instance->CollectionsProvider;
  const double opening = engine::test::MillisecondsOnce([&] {
    book.ShowScreen();
    run.engine.Frames(1, 1 / 60.0);
  });
  // Checked outside the timed part; an empty book would open quickly and give a misleading figure.
  if (!engine::TheUi().FindElement("Claim")) throw engine::InvalidOperation("The book is empty.");
  engine::test::Figure("collections_open", opening, "ms");
}

}  // namespace
}  // namespace profile
