#pragma once

#include <string>

#include "game/core/base/forward.h"

namespace shop {

// Not built yet: no discount pops up.
class DiscountOfferPopupProvider {
 public:
  DiscountOfferPopupProvider(UniteShopProvider&, DiscountOfferProvider&) {}
  void PopupMainOffer(const std::string& placement) { (void)placement; }
  void Dispose() {}
};

}  // namespace shop
