#include "engine/testing/bench.h"
#include "engine/testing/game_run.h"
#include "engine/ui/ui.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/passes/sbp_provider.h"

namespace passes {
namespace {

ENGINE_BENCH(pass_open) {
  engine::test::GameRun run;
  core::BeginInMenu();
  run.WaitForScene("MainMenu");
  run.Seconds(2);
  SbpProvider& pass = *core::ProviderContainer::Instance->SbpProvider;
  pass.IncrementXp(560);  // so that rewards wait
  const double opening = engine::test::MillisecondsOnce([&] {
    pass.ShowRewards("bench");
    run.engine.Frames(1, 1 / 60.0);
  });
  if (!engine::TheUi().FindElement("Pass/ClaimAll")) throw engine::InvalidOperation("No reward is shown.");
  engine::test::Figure("pass_open", opening, "ms");
}

}  // namespace
}  // namespace passes
