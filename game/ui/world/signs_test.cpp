#include <gtest/gtest.h>

#include "engine/testing/test_engine.h"
#include "game/state/inventory/items.h"
#include "game/ui/world/city_scanner_screen.h"
#include "game/ui/world/shop_discount.h"

namespace ui {
namespace {

std::string TextOf(engine::Node& node, const char* name) {
  return node.FindBelow(name)->Require<engine::Label>().Text();
}

TEST(ShopSignTest, ShowsThePriceUnderADearerOne) {
  engine::test::TestEngine engine;
  struct Case {
    int price;
    bool hasDiscount, isAdvertReady;
    const char* shown;
  };
  for (Case c : {Case{101, false, true, "$101<s>$122</s>"}, Case{100, true, false, "$100<s>$120</s>"},
                 Case{100, true, true, "$60<s>$100</s>"}}) {
    state::PurchasableObject lot;
    lot.price = c.price;
    lot.hasDiscount = c.hasDiscount;
    lot.discountPrice = 60;
    engine::Node& sign = ShopDiscount::Make(lot).Build();
    sign.Require<ShopDiscount>().UpdateDiscountAvailability(c.isAdvertReady);
    EXPECT_EQ(TextOf(sign, "MinPrice") + TextOf(sign, "MaxPrice"), c.shown);
  }
}

TEST(CityScannerTest, RunsThroughTheDistrictsAndFinishesOnce) {
  engine::test::TestEngine engine;
  engine::Node& node = engine::Node::Create("Scanner");
  auto& scanner = CityScannerScreen::Build(node);
  int finished = 0;
  scanner.OnAnimationFinished.Add([&] { ++finished; });
  scanner.StartAnimation();
  engine.Seconds(0.45);
  EXPECT_EQ(TextOf(node, "Destination"), "Old Town");
  engine.Seconds(0.5);
  EXPECT_EQ(TextOf(node, "Scanning"), "Looking for paint.");
  engine.Seconds(4.9);
  EXPECT_EQ(TextOf(node, "Destination"), "In Sunset Beach");
  EXPECT_EQ(finished, 0);
  engine.Seconds(3);
  EXPECT_EQ(finished, 1);
}

}  // namespace
}  // namespace ui
