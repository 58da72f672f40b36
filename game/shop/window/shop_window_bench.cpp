#include "engine/content/content.h"
#include "engine/testing/bench.h"
#include "engine/testing/game_run.h"
#include "engine/ui/ui.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/shop/catalogue/unite_shop_provider.h"

namespace shop {
namespace {

// On its longest shelf: all kinds of ammunition.
ENGINE_BENCH(shop_open) {
  engine::test::GameRun run;
  core::BeginInMenu();
  run.WaitForScene("MainMenu");
  run.Seconds(2);
  UniteShopProvider& shop = *core::ProviderContainer::Instance->UniteShopProvider;
  auto* ammunition = engine::TheContent().Find<UniteShopCategoryData>("WeaponsAmmo");
  const double opening = engine::test::MillisecondsOnce([&] {
    shop.Show(ammunition, "main_menu");
    run.engine.Frames(1, 1 / 60.0);
  });
  if (!engine::TheUi().FindElement("ammo_light")) throw engine::InvalidOperation("The shelf is empty.");
  engine::test::Figure("shop_open", opening, "ms");
}

}  // namespace
}  // namespace shop
