#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/testing/game_run.h"
#include "engine/ui/ui.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/player_provider.h"

namespace shop {
namespace {

struct ShopWindowTest : testing::Test {
  ShopWindowTest() {
    core::BeginInMenu();
    run.WaitForScene("MainMenu");
    run.Seconds(1);
  }
  core::ProviderContainer& Services() { return *core::ProviderContainer::Instance; }
  state::InventoryMachine& Inventory() { return *Services().InventoryMachine; }
  state::ItemObject* Item(const std::string& key) {
    return engine::TheContent().Find<state::ItemObject>(key);
  }
  // Whatever he got, he takes.
  void TakeAll() {
    while (engine::TheUi().FindElement("Great")) run.Tap("Great"), run.Seconds(0.5);
  }

  engine::test::GameRun run;
};

TEST_F(ShopWindowTest, APurchaseIsMadeOnceAndWhatIsMissingLeadsToThePageOfMoney) {
  Inventory().SetItemAmount(Inventory().GetMoneyItem(), 1200);
  run.Tap("Shop");
  run.Tap("WeaponsCategory");
  run.Tap("WeaponsPistols");
  run.Tap("revolver");
  run.Tap("Buy");
  run.Seconds(0.5);
  TakeAll();
  run.Tap("Buy");
  run.Seconds(0.5);
  EXPECT_EQ(Inventory().GetItemAmount(Item("items/revolver")), 1);
  EXPECT_EQ(Inventory().GetMoneyAmount(), 0);

  run.Tap("smg");
  run.Tap("Buy");
  EXPECT_FALSE(Inventory().HasPersistentItem(Item("items/smg")));
  run.Tap("GetMore");
  run.WaitForElement("tokens_small", 2);
  run.Tap("Close");
  run.Seconds(1);
  EXPECT_FALSE(Services().UniteShopProvider->HasScreen());
  run.Tap("Settings");  // the menu is back
}

TEST_F(ShopWindowTest, AnOutfitIsBoughtAndPutOn) {
  Inventory().SetItemAmount(Inventory().GetMoneyItem(), 5000);
  Services().UniteShopProvider->ShowClothes("main_menu");
  Services().UniteShopProvider->ShowWeapons("main_menu");  // the second one is refused
  run.Tap("skin_racer");
  const auto before = Services().PlayerProvider->GetSkin();
  run.Tap("Buy");
  run.Seconds(0.5);
  TakeAll();
  run.Tap("Buy");  // it puts it on now
  EXPECT_NE(Services().PlayerProvider->GetSkin(), before);
  EXPECT_EQ(Inventory().GetMoneyAmount(), 3500);
}

}  // namespace
}  // namespace shop
