/*
 * Checks the quote, the bonus and the choice of destination with figures that can be worked out by
 * hand. The quotes rest on the defaults of TaxiPassengersSettings, so a change to those shifts the
 * expected numbers.
 */
#include "game/minigames/orders/order_rules.h"

#include <gtest/gtest.h>

#include "engine/testing/test_engine.h"
#include "game/minigames/jobs/job_manager_data.h"

namespace minigames {
namespace {

TEST(OrderRulesTest, PriceAndTimeFollowTheDistanceWithinTheirBounds) {
  struct Case {
    OrderWork work;
    float perDollar, perSecond;
    OrderRates rates;
    int price;
    float time;
  };
  // The last row in steps: 990 / 10 + 50 is 149, times 1.2 is 178.8, floored to 178. Its time is 5
  // to start, 19.8 rounded up to 20 for driving and 25 extra, together 50.
  const Case cases[] = {
      {{200}, 50, 20, {}, 20, 15},
      {{200}, 50, 20, {.pay = 2, .time = 1.6f}, 40, 24},
      {{990}, 10, 50, {.pay = 1.5f}, 148, 25},
      {{2500}, 10, 50, {.pay = 1.5f}, 225, 55},
      {{990, 50, 25}, 10, 50, {.pay = 1.2f}, 178, 50},
  };
  TaxiPassengersSettings settings;
  for (const Case& c : cases) {
    core::OrderDifficulty difficulty{.distancePerSecond = c.perSecond, .distancePerDollar = c.perDollar};
    Order order = QuoteOrder("ride", settings, difficulty, c.work, c.rates);
    EXPECT_EQ(order.Price, c.price) << c.work.distance;
    EXPECT_FLOAT_EQ(order.Time, c.time) << c.work.distance;
  }
}

TEST(OrderRulesTest, TheBonusIsTheBestStepThatTheTimeLeftReaches) {
  const std::vector<core::OrderBonus> steps = {
      {{}, 0.3f, 0.15f, 3}, {{}, 0.25f, 0.1f, 2}, {{}, 0.1f, 0.01f, 1}};
  EXPECT_EQ(ChooseBonus(steps, 27, 100)->stars, 2);
  // A share exactly on the threshold still earns the step.
  EXPECT_EQ(ChooseBonus(steps, 25, 100)->stars, 2);
  EXPECT_FALSE(ChooseBonus(steps, 5, 100));
}

TEST(OrderRulesTest, ADestinationLiesInTheBandElseBeyondItElseAnywhere) {
  engine::test::TestEngine running;
  std::vector<OrderDestination> all;
  for (float x : {50.0f, 100.0f, 400.0f}) {
    all.push_back({engine::Node::Create("Place")});
    all.back().Transform->SetPosition({x, 0, 0});
  }
  auto chosen = [&](float least, float most) {
    std::set<float> seen;
    // The draw is random, so forty tries collect what can come up; missing one of three places is
    // then very unlikely.
    for (int i = 0; i < 40; ++i)
      seen.insert(ChooseDestination(all, {}, {1, least, most}).Transform->Position().x);
    return seen;
  };
  // The place at 100 lies on the lower edge, which belongs to the band.
  EXPECT_EQ(chosen(100, 249), std::set<float>{100});
  EXPECT_EQ(chosen(250, 299), std::set<float>{400});
  EXPECT_EQ(chosen(500, 900).size(), 3u);
}

}  // namespace
}  // namespace minigames
