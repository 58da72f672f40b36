#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/testing/game_run.h"
#include "engine/ui/ui.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/core/time/date_time.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/offers/discount_offer_group_data.h"
#include "game/shop/offers/discount_offer_provider.h"
#include "game/shop/offers/discount_offer_service_data.h"
#include "game/shop/offers/sale/discount_offer_handler.h"
#include "game/shop/offers/world/offers_map_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/testing/story/story_player.h"
#include "game/world/interactables/entries/feature_entries.h"

namespace shop {
namespace {

using engine::Vec3;

struct OffersTest : testing::Test {
  static state::InventoryMachine& Inventory() { return *core::ProviderContainer::Instance->InventoryMachine; }
  static bool Has(const char* item) {
    return Inventory().HasPersistentItem(engine::TheContent().Find<state::ItemObject>(item));
  }
  static DiscountOfferServiceData& Sales() {
    return *engine::TheContent().Find<DiscountOfferServiceData>("settings/sales");
  }
  void TakeAll() {
    while (engine::TheUi().FindElement("Great")) run.Tap("Great"), run.Seconds(0.5);
  }
  engine::test::GameRun run;
};

TEST_F(OffersTest, APodiumSellsWhatStandsOnIt) {
  game::test::WithoutStory quiet;
  game::test::Walker he(run);
  he.PutAt({425, 0, -470}, 180);
  run.WaitFor(
      "a thing on the podium",
      [] {
        auto* podium = scene::GameObjects::GetSceneObject<OfferPodiumView>();
        return podium && podium->Container->ChildCount() > 0;
      },
      10);
  Inventory().SetItemAmount(Inventory().GetMoneyItem(), 10000);
  run.Seconds(1);
  scene::GameObjects::GetSceneObject<OfferPodiumView>()->Interaction->TryShow();
  run.WaitForElement("BuyOffer", 3);
  run.Seconds(0.5);
  run.Tap("BuyOffer");
  run.Seconds(1);
  TakeAll();
  run.Seconds(1);
  EXPECT_TRUE(Has("items/sniper"));
  EXPECT_EQ(Inventory().GetMoneyAmount(), 2500);
  EXPECT_FALSE(core::ProviderContainer::Instance->ShopProvider->HasScreen());
}

TEST_F(OffersTest, TheMenuSellsToo) {
  core::BeginInMenu();
  run.WaitForScene("MainMenu");
  Inventory().SetItemAmount(Inventory().GetMoneyItem(), 1000);
  run.WaitForElement("Offer_offer_night_shift", 3);
  run.Tap("Offer_offer_night_shift");
  run.Seconds(0.5);
  run.Tap("BuyOffer");
  run.Seconds(1);
  TakeAll();
  run.Seconds(0.5);
  EXPECT_TRUE(Has("items/revolver"));
  EXPECT_FALSE(engine::TheUi().FindElement("Offer_offer_night_shift"));
  run.Tap("Settings");  // the menu is back
}

TEST_F(OffersTest, WhoWalksThroughTheArchBeginsTheSale) {
  Sales().monthlyDays = 31;  // all of January
  game::test::WithoutStory quiet;
  game::test::Walker he(run);
  const auto arch = [] { return scene::GameObjects::GetSceneObject<DiscountAttractor>(); };
  run.WaitFor("the arch", [&] { return arch() != nullptr; });
  he.PutAt(arch()->GetNode().ToWorld(Vec3(0, 0, 1)), 0);
  run.WaitForElement("ToTheShop", 3);
  EXPECT_TRUE(core::ProviderContainer::Instance->DiscountOfferProvider->GetDataProvider().IsEventActivated());
  run.Seconds(0.5);
  run.Tap("ToTheShop");
  run.WaitForElement("offer_night_shift", 3);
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
