#pragma once
// Where an order leads, what it pays, how long it may take, and what speed earns: the same for all driving jobs.

#include <span>

#include "game/minigames/orders/order.h"

namespace minigames {

class DrivingJobSettings;

// One within the band; else one beyond it; else any. Throws ArgumentError when there is none at all.
const OrderDestination& ChooseDestination(std::span<const OrderDestination> all, engine::Vec3 from,
                                          const core::OrderDistance& band);

// The first step for which enough of the time is left.
std::optional<core::OrderBonus> ChooseBonus(std::span<const core::OrderBonus> steps, float remainingTime,
                                            float time);

// What the player's standing makes of an order.
struct OrderRates {
  float pay = 1, time = 1;  // multipliers
  int tokens = 0;
};

// What there is to do.
struct OrderWork {
  float distance = 0;  // metres of all its drives
  int extraPrice = 0;
  float extraTime = 0;
};

// Without its destination.
Order QuoteOrder(std::string id, const DrivingJobSettings& settings, const core::OrderDifficulty& difficulty,
                 const OrderWork& work, const OrderRates& rates);

}  // namespace minigames
