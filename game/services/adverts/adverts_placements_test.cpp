#include "game/services/adverts/adverts_placements.h"

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/testing/test_engine.h"
#include "game/state/inventory/items.h"

namespace services {
namespace {

TEST(AdvertsPlacementsTest, NameWhatTheAdvertIsFor) {
  engine::test::TestEngine engine;
  EXPECT_EQ(AdvertsPlacements::MiniGameRewardMultiply(core::MiniGameType::Taxi),
            "mini_rewards_multiply_Taxi");
  EXPECT_EQ(AdvertsPlacements::MenuPlacement(core::MenuType::ShopInteraction), "menu_hide_ShopInteraction");
  EXPECT_EQ(AdvertsPlacements::MenuPlacement(core::MenuType(99)), "menu_hide_");
  EXPECT_EQ(AdvertsPlacements::RentProlongationPlacement("car", true), "prol_offer_car");
  auto* rounds = engine::TheContent().Find<state::PurchasableObject>("shop/ammo_light");
  EXPECT_EQ(AdvertsPlacements::AmmoReloadPlacement(*rounds), "reload_ammo_light_60");
}

}  // namespace
}  // namespace services
