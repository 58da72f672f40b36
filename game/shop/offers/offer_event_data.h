#pragma once

#include <string>

namespace shop {

// What happened to an offer, and where.
struct OfferEventData {
  std::string Product, Action, Placement;
};

}  // namespace shop
