#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace shop {

class DiscountOfferGroupData;

struct DiscountOfferRemoteConfig {
  std::string eventId = "discount_28_11_2024";
  std::string groupId = "black_friday_group";
  std::string startDateTime = "28-11-2024 00:00:01";  // day-month-year, local time
  std::string finishDateTime = "01-12-2024 23:59:59";
  int discountPercent = 50;
  bool showMainOffer = true;
  bool showPurchaseOffer = true;
  void Fields(engine::Archive& a);
};
class DiscountOfferServiceData : public engine::Asset {
 public:
  std::vector<DiscountOfferGroupData*> offers;
  void Fields(engine::Archive& a) override;
};

}  // namespace shop
