/*
 * Compares finished placement names with literal strings, so a change to a pattern or to an enum's
 * name shows up here.
 */
#include "game/core/adverts_placements.h"

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/testing/test_engine.h"
#include "game/state/items.h"

namespace core {
namespace {

TEST(AdvertsPlacementsTest, NameWhatTheAdvertIsFor) {
  engine::test::TestEngine engine;
  EXPECT_EQ(AdvertsPlacements::MiniGameRewardMultiply(MiniGameType::Taxi), "mini_rewards_multiply_Taxi");
  EXPECT_EQ(AdvertsPlacements::MenuPlacement(MenuType::ShopInteraction), "menu_hide_ShopInteraction");
  // A number without a name must still give a string and not fail.
  EXPECT_EQ(AdvertsPlacements::MenuPlacement(MenuType(99)), "menu_hide_");
  EXPECT_EQ(AdvertsPlacements::RentProlongationPlacement("car", true), "prol_offer_car");
  auto* rounds = engine::TheContent().Find<state::PurchasableObject>("shop/ammo_light");
  // Both the name and the 60 come from the content entry, so changing its count there breaks this
  // line.
  EXPECT_EQ(AdvertsPlacements::AmmoReloadPlacement(*rounds), "reload_ammo_light_60");
}

}  // namespace
}  // namespace core
