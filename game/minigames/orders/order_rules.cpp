/*
 * Holds the arithmetic and the draws behind a driving order, as free functions that keep nothing
 * between calls. QuoteOrder makes the terms from work, difficulty and rates, ChooseDestination
 * draws a place by its straight-line distance, and ChooseBonus turns the time left into a reward.
 */
#include "game/minigames/orders/order_rules.h"

#include <cmath>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/minigames/jobs/job_manager_data.h"

namespace minigames {

const OrderDestination& ChooseDestination(std::span<const OrderDestination> all, engine::Vec3 from,
                                          const core::OrderDistance& band) {
  if (all.empty()) throw engine::ArgumentError("The city has no place to which this job could lead.");
  std::vector<const OrderDestination*> ranged, greater;
  for (const OrderDestination& destination : all) {
    float distance = engine::Vec3::Distance(from, destination.Transform->Position());
    // This list also takes places within the band, but it is read only when the band is empty, and
    // then all in it lie beyond the maximum.
    if (distance > band.minDistance) greater.push_back(&destination);
    if (distance >= band.minDistance && distance <= band.maxDistance) ranged.push_back(&destination);
  }
  auto draw = [](size_t count) { return size_t(engine::TheRandom().Range(0, int(count))); };
  if (!ranged.empty()) return *ranged[draw(ranged.size())];
  return greater.empty() ? all[draw(all.size())] : *greater[draw(greater.size())];
}

std::optional<core::OrderBonus> ChooseBonus(std::span<const core::OrderBonus> steps, float remainingTime,
                                            float time) {
  // The steps must run from the most time left to the least, since the first match wins: 27 of 100
  // seconds miss 0.3 and take 0.25.
  for (const core::OrderBonus& step : steps) {
    if (step.remainingTimePercent <= remainingTime / time) return step;
  }
  return std::nullopt;
}

Order QuoteOrder(std::string id, const DrivingJobSettings& settings, const core::OrderDifficulty& difficulty,
                 const OrderWork& work, const OrderRates& rates) {
  int coins = int(std::floor(work.distance / difficulty.distancePerDollar)) + work.extraPrice;
  coins = std::clamp(coins, settings.orderMinPrice, settings.orderMaxPrice);
  // The bounds hold before the pay rate, which may lead past them: 250 coins capped at 150 become
  // 225 at a rate of 1.5.
  Order order(std::move(id), int(std::floor(rates.pay * float(coins))));
  // The order keeps a bare pointer, so the difficulty must outlive it.
  order.Difficulty = &difficulty;
  order.Gold = settings.orderGoldReward;
  order.Token = rates.tokens;
  float driving = std::ceil(work.distance / difficulty.distancePerSecond);
  order.Time = (settings.orderStartTime + driving + work.extraTime) * rates.time;
  order.Distance = work.distance;
  return order;
}

}  // namespace minigames
