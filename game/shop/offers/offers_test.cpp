#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/testing/game_run.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/core/text/ln.h"
#include "game/core/time/date_time.h"
#include "game/core/time/session_timer_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/shop/offers/discount_offer_group_data.h"
#include "game/shop/offers/discount_offer_service_data.h"
#include "game/shop/offers/game_start_offers_handler.h"
#include "game/shop/offers/offer_impression_provider.h"
#include "game/shop/offers/offer_impression_storage.h"
#include "game/shop/offers/sale/discount_offer_handler.h"
#include "game/shop/offers/world/offers_map_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade_trial.h"
#include "game/testing/driver.h"
#include "game/testing/purchase.h"
#include "game/testing/saved_game.h"
#include "game/testing/story/story_player.h"

namespace shop {
namespace {

using engine::Vec3;

struct OffersTest : testing::Test {
  static state::InventoryMachine& Inventory() { return *core::ProviderContainer::Instance->InventoryMachine; }
  static state::ItemObject* Item(const char* item) {
    return engine::TheContent().Find<state::ItemObject>(item);
  }
  static bool Has(const char* item) { return Inventory().HasPersistentItem(Item(item)); }
  void TakeAll() {
    while (engine::TheUi().FindElement("Great")) run.Tap("Great"), run.Seconds(0.5);
  }
  engine::test::GameRun run;
};

TEST_F(OffersTest, APodiumSellsWhatStandsOnItAndThenTheNextThing) {
  game::test::WithoutStory quiet;
  game::test::Walker he(run);
  const auto podium = [] { return scene::GameObjects::GetSceneObject<OfferPodiumView>(); };
  const auto comeTo = [&](const char* thing) {
    he.PutAt({50, 0.2f, 132}, 0);  // the car shop's
    run.WaitFor(
        thing,
        [&] {
          return podium() && podium()->Container->ChildCount() > 0 &&
                 podium()->Title->Text() == core::Ln::Get(thing);
        },
        10);
  };
  comeTo("offer_door_opener");
  const int shells = Inventory().GetItemAmount(Item("items/ammo_shotgun"));
  Inventory().SetItemAmount(Inventory().GetMoneyItem(), 1999);
  game::test::Buy(run, "BuyOffer");
  run.WaitForElement("Missing", 1);
  EXPECT_EQ(Inventory().GetMoneyAmount(), 1999);
  EXPECT_FALSE(Has("items/shotgun"));

  Inventory().SetItemAmount(Inventory().GetMoneyItem(), 2000);
  game::test::Buy(run, "BuyOffer");
  run.Seconds(1);
  TakeAll();
  run.Seconds(1);
  EXPECT_TRUE(Has("items/shotgun"));
  EXPECT_EQ(Inventory().GetItemAmount(Item("items/ammo_shotgun")), shells + 48);
  EXPECT_EQ(Inventory().GetMoneyAmount(), 0);
  EXPECT_FALSE(core::ProviderContainer::Instance->ShopProvider->HasScreen());

  he.PutAt({50, 0.2f, -20}, 0);
  run.Seconds(7);
  comeTo("offer_long_shot");
}

TEST_F(OffersTest, TheOneThatComesWithTimeOpensOverNoWindow) {
  game::test::WithoutStory quiet;
  game::test::Walker he(run);
  GameStartOffersHandler::isOpen = true;
  core::ConfigProvider::Config->ShowOfferSession = 0;
  const core::ProviderContainer& services = *core::ProviderContainer::Instance;
  const auto comesInMinute = [&](int minute) {
    services.SessionTimerProvider->OnSessionMinuteChangedEvent(minute);
    run.Seconds(0.5);
    return engine::TheUi().FindElement("BuyOffer") != nullptr;
  };
  services.UniteShopProvider->Show("test");
  run.Seconds(0.5);
  EXPECT_FALSE(comesInMinute(3));
  run.Tap("Close");
  run.Seconds(0.5);
  // The last one came while the date was wrong: that may not put them off for years.
  const int64_t now = engine::TheClock().UnixSeconds(), day = 24 * 3600;
  services.SaveMachine->OfferImpressionStorage->GetData().SetPlayTimeData(0, now + 3650 * day);
  EXPECT_FALSE(comesInMinute(4));
  engine::TheClock().Simulate(now + 2 * day);
  EXPECT_TRUE(comesInMinute(5));
}

TEST_F(OffersTest, TheGiftBehindOneDoesNotOpenWhileHeQuits) {
  engine::TheClock().Simulate(engine::TheClock().UnixSeconds() + 24 * 3600);
  GameStartOffersHandler::isOpen = true;
  run.WaitForElement("BuyOffer");
  core::ConfigProvider::Config->ShowDailyRewardSession = 0;
  run.Restart();
  run.WaitForScene("MainMenu");
}

TEST_F(OffersTest, TheOneThatFollowsAnAdvertWaitsUntilHeHasGotOut) {
  game::test::WithoutStory quiet;
  game::test::Walker he(run);
  game::test::Driver driver(run, he);
  GameStartOffersHandler::isOpen = true;
  engine::Node& car = driver.Park("units/marlin", {-100, 0, -60}, 0);
  run.Seconds(0.5);
  driver.PutBeside(car);
  ASSERT_TRUE(driver.GetIn(car)) << driver.Where();
  driver.Pedal("Gas");
  run.Seconds(2);
  scene::GamePlayHandler::Instance->Find<OfferImpressionProvider>()->ShowInterstitialOffer();
  run.Seconds(2);
  EXPECT_EQ(engine::TheUi().FindElement("BuyOffer"), nullptr);
  ASSERT_TRUE(driver.GetOut()) << driver.Where();
  run.Seconds(1);
  EXPECT_TRUE(engine::TheUi().FindElement("BuyOffer"));
}

TEST_F(OffersTest, TheMenuSellsToo) {
  core::BeginInMenu();
  run.WaitForScene("MainMenu");
  Inventory().SetItemAmount(Inventory().GetMoneyItem(), 1000);
  run.WaitForElement("Offer_offer_night_shift", 3);
  run.Tap("Offer_offer_night_shift");
  run.Seconds(0.5);
  game::test::Buy(run, "BuyOffer");
  run.Seconds(1);
  TakeAll();
  run.Seconds(0.5);
  EXPECT_TRUE(Has("items/revolver"));
  EXPECT_FALSE(engine::TheUi().FindElement("Offer_offer_night_shift"));
  run.Tap("Settings");  // the menu is back
}

TEST_F(OffersTest, TheArchBeginsASaleWhoseFirstPurchaseBringsAGift) {
  constexpr int64_t kDay = 86'400;
  engine::TheClock().Simulate(engine::TheClock().UnixSeconds() + 24 * kDay);  // 25 January
  game::test::SavedGame save;
  save.items["items/money"] = 840;
  save.Store();
  game::test::WithoutStory quiet;
  game::test::Walker he(run);
  const auto arch = [] { return scene::GameObjects::GetSceneObject<DiscountAttractor>(); };
  run.WaitFor("the arch", [&] { return arch() != nullptr; });
  he.PutAt(arch()->GetNode().ToWorld(Vec3(0, 0, 1)), 0);
  run.Tap("ToTheShop");
  run.Tap("WeaponsCategory");
  run.Tap("revolver");
  state::SaveMachine& records = *scene::GamePlayHandler::Instance->SaveMachine;
  EXPECT_EQ(state::SplitBy({records.InventoryStorage}, [&] { game::test::Buy(run); }), "");
  run.Seconds(0.5);
  TakeAll();
  EXPECT_TRUE(Has("items/revolver"));
  EXPECT_EQ(Inventory().GetMoneyAmount(), 500);
  EXPECT_EQ(Inventory().GetTokenAmount(), 20);
  EXPECT_EQ(Inventory().GetItemAmount(Item("items/gold")), 5);

  const auto priceAtACounter = [] {
    const auto* revolver = engine::TheContent().Find<state::PurchasableObject>("shop/revolver");
    return scene::GamePlayHandler::Instance->PaycheckHandler->GetPrice(*revolver);
  };
  EXPECT_EQ(priceAtACounter(), 840);
  engine::TheClock().Simulate(engine::TheClock().UnixSeconds() + 7 * kDay);
  run.Restart();
  game::test::Walker later(run);
  EXPECT_EQ(priceAtACounter(), 1200);
  EXPECT_EQ(arch(), nullptr);
}

TEST(SaleTest, FillsTheLastDaysOfAMonth) {
  DiscountOfferServiceData data;
  DiscountOfferGroupData group;
  group.id = "beach";
  data.offers = {&group};
  data.monthlyDays = 7;
  core::DateTime now;
  ASSERT_TRUE(core::DateTime::Parse("28-12-2026", "dd-MM-yyyy", now));
  const DiscountOfferRemoteConfig config = data.ConfigFor(now);
  EXPECT_EQ(config.eventId, "sale_2026_12");
  EXPECT_EQ(config.startDateTime, "25-12-2026 00:00:00");
  EXPECT_EQ(config.finishDateTime, "31-12-2026 23:59:59");
}

}  // namespace
}  // namespace shop
