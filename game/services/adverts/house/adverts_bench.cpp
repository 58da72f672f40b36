#include "engine/engine.h"
#include "engine/testing/bench.h"
#include "engine/testing/game_run.h"
#include "engine/ui/ui.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/services/adverts/house/house_adverts.h"

namespace services {
namespace {

ENGINE_BENCH(advert_open) {
  engine::test::GameRun run;
  core::BeginInMenu();
  run.WaitForScene("MainMenu");
  HouseAdverts::isOpen = true;
  run.Seconds(2);
  const double opening = engine::test::MillisecondsOnce([&] {
    core::ProviderContainer::Instance->AdvertsProvider->ShowRewarded("fill_nitro", {});
    run.engine.Frames(1, 1 / 60.0);
  });
  if (!engine::TheUi().FindElement("Advert")) throw engine::InvalidOperation("No advert has come.");
  engine::test::Figure("advert_open", opening, "ms");
}

}  // namespace
}  // namespace services
