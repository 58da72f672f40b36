#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace core {
struct DateTime;
}
namespace engine {
class Template;
}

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
  engine::Template* screenTemplate = nullptr;
  // A sale in the last days of every month, with each of the offers in turn; 0 days: the dates above.
  int monthlyDays = 0, monthlyPercent = 0;
  DiscountOfferRemoteConfig ConfigFor(const core::DateTime& now) const;
  void Fields(engine::Archive& a) override;
};

}  // namespace shop
