#pragma once

#include "game/core/forward.h"

namespace shop {

// Not built yet: no discount pops up.
class DiscountOfferPopupProvider {
 public:
  DiscountOfferPopupProvider(UniteShopProvider&, DiscountOfferProvider&) {}
  void Dispose() {}
};

}  // namespace shop
