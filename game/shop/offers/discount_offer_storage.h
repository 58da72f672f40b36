#pragma once
// The discount event.

#include <cstdint>
#include <string>

namespace shop {

struct DiscountOfferStorage {
  std::string currentEventId;  // the event that the player has started
  int64_t mainOfferShowTimeStamp = 0, purchaseOfferShowTimeStamp = 0;  // kept for old saves

  template <class A>
  void Fields(A& a) {
    a("currentEventId", currentEventId);
    a("mainOfferShowTimeStamp", mainOfferShowTimeStamp);
    a("purchaseOfferShowTimeStamp", purchaseOfferShowTimeStamp);
  }
};

}  // namespace shop
