#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/testing/game_run.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/core/time/registration_provider.h"
#include "game/core/time/times.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/shop/gifts/gifts_storage.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/player_provider.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"
#include "game/testing/purchase.h"
#include "game/testing/saved_game.h"
#include "game/testing/walker.h"

namespace shop {
namespace {

struct ShopWindowTest : testing::Test {
  void OpenMenu() {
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
  game::test::SavedGame save;
  save.items["items/money"] = 1200;
  save.Store();
  game::test::Walker he(run);
  run.Tap("Shop");
  run.Tap("WeaponsCategory");
  run.Tap("WeaponsPistols");
  run.Tap("revolver");
  game::test::Buy(run);
  run.Seconds(0.5);
  TakeAll();
  game::test::Buy(run);
  run.Seconds(0.5);
  EXPECT_EQ(Inventory().GetItemAmount(Item("items/revolver")), 1);
  EXPECT_EQ(Inventory().GetMoneyAmount(), 0);

  run.Tap("WeaponsRifles");
  run.Tap("shotgun");
  game::test::Buy(run);
  EXPECT_FALSE(Inventory().HasPersistentItem(Item("items/shotgun")));
  run.Tap("GetMore");
  run.WaitForElement("money_small", 2);
  run.Tap("Close");
  run.Seconds(1);
  EXPECT_FALSE(Services().UniteShopProvider->HasScreen());
  EXPECT_TRUE(he.IsWalking());

  run.Restart();
  game::test::Walker again(run);
  EXPECT_EQ(Inventory().GetItemAmount(Item("items/revolver")), 1);
  EXPECT_EQ(Inventory().GetMoneyAmount(), 0);
}

TEST_F(ShopWindowTest, AnOfferThatRunsOutUnderHisThumbBuysNoOther) {
  game::test::SavedGame save;
  save.items["items/money"] = 50000;
  save.Store();
  game::test::Walker he(run);
  run.Seconds(1);
  run.Tap("Shop");
  run.Tap("OffersCategory");
  run.Tap("offer_warm_welcome");
  run.Seconds(1);
  const auto begin = core::Times::UnSerializeDateTime(Services().RegistrationProvider->GetFirstStart());
  engine::TheClock().Simulate(double(begin.UnixSeconds()) + 48 * 3600 - 1);
  run.WaitFor("its end", [] { return !engine::TheUi().FindElement("offer_warm_welcome"); }, 10);
  run.Tap("Buy");
  run.Seconds(0.3);
  EXPECT_EQ(Inventory().GetMoneyAmount(), 50000);
  run.Tap("offer_first_wheels");  // now he means it
  run.Tap("Buy");
  run.Seconds(0.3);
  EXPECT_LT(Inventory().GetMoneyAmount(), 50000);
}

TEST_F(ShopWindowTest, WhatHeHadBeforeCountsAsBought) {
  game::test::SavedGame save;
  save.items = {{"items/money", 4321}, {"items/ammo_shotgun", 33}, {"items/pistol", 1},
                {"items/pico", 1},     {"items/skin_surfer", 1},   {"items/zone_airport", 1}};
  save.Store();
  game::test::Walker he(run);
  for (const auto& [item, amount] : save.items)
    EXPECT_EQ(Inventory().GetItemAmount(Item(item)), amount) << item;
  for (const char* product : {"pistol", "pico", "skin_surfer", "zone_airport"}) {
    EXPECT_TRUE(Services().ShopProvider->IsProductPurchased(
        *engine::TheContent().Find<ProductItemData>(std::string("products/") + product)))
        << product;
  }
}

TEST_F(ShopWindowTest, FreeDropsFollowTheLastGift) {
  OpenMenu();
  run.Tap("Shop");
  run.Tap("CurrencyCategory");
  run.WaitForElement("CurrencyTokens", 2);
  EXPECT_FALSE(engine::TheUi().FindElement("DailyDrop"));
  run.Tap("Close");
  run.Seconds(1);

  Services().SaveMachine->GiftsStorage->GetData().gotLastItem = true;
  Services().EventMachine->OnGotLastDailyReward();
  run.Tap("Shop");
  run.Tap("CurrencyCategory");
  run.Tap("DailyDrop");
  engine::Node& purse = run.WaitForElement("drop_coin_purse", 2);
  run.WaitForElement("drop_token_pouch", 1);
  run.WaitForElement("drop_ammo_box", 1);
  EXPECT_EQ(purse.FindBelow("Time")->Require<engine::Label>().Text(), "04:00:00");

  engine::TheClock().Simulate(engine::TheClock().UnixSeconds() + 4 * 3600);
  run.Seconds(1.5);
  const int before = Inventory().GetMoneyAmount();
  run.Tap("drop_coin_purse/Buy");
  run.Seconds(0.5);
  EXPECT_GE(Inventory().GetMoneyAmount(), before + 100);
  EXPECT_FALSE(purse.FindBelow("Buy")->IsActive()) << "it waits again";
}

TEST_F(ShopWindowTest, AnOutfitIsBoughtAndPutOn) {
  OpenMenu();
  Inventory().SetItemAmount(Inventory().GetMoneyItem(), 5000);
  Services().UniteShopProvider->ShowClothes("main_menu");
  Services().UniteShopProvider->ShowWeapons("main_menu");  // the second one is refused
  const auto state = [this] { return run.WaitForElement("Buy").GetFirstBelow<engine::Label>(true)->Text(); };
  for (const char* outfit : {"skin_racer", "skin_cook"}) {
    run.Tap(outfit);
    game::test::Buy(run);
    run.Seconds(0.5);
    TakeAll();
    EXPECT_EQ(state(), core::Ln::Get(core::WordIDs::shop_worn));
  }
  const auto cook = Services().PlayerProvider->GetSkin();
  run.Tap("skin_racer");
  EXPECT_EQ(state(), core::Ln::Get(core::WordIDs::shop_put_on));
  game::test::Buy(run);
  EXPECT_NE(Services().PlayerProvider->GetSkin(), cook);
  EXPECT_EQ(state(), core::Ln::Get(core::WordIDs::shop_worn));
  EXPECT_EQ(Inventory().GetMoneyAmount(), 2300);
}

}  // namespace
}  // namespace shop
