#pragma once

#include <functional>

#include "game/core/screens/pieces/price_button_view.h"

namespace core {

// Every shop and counter buys through this: what costs more than half of what he has is asked once. Cheap things, and
// what he can't pay anyway, go on at once. PriceButtonView does it by itself.
void AskIfDear(int price, PriceButtonView::Currency currency, std::function<void()> buy);

}  // namespace core
