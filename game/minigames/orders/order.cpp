/*
 * Turns a bonus multiplier into money on top of the price, rounded up: 0.15 of 50 gives 8.
 */
#include "game/minigames/orders/order.h"

#include <cmath>

namespace minigames {

void OrderTerms::SetBonus(const core::OrderBonus& bonus) {
  OrderBonus = bonus;
  Bonus = int(std::ceil(bonus.multiplier * float(Price)));
}

}  // namespace minigames
