#include "game/shop/offers/discount_offer_service_data.h"

#include <fmt/core.h>

#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "game/core/time/date_time.h"
#include "game/shop/offers/discount_offer_group_data.h"

ENGINE_ASSET(shop::DiscountOfferServiceData);

namespace shop {

void DiscountOfferRemoteConfig::Fields(engine::Archive& a) {
  a("eventId", eventId)("groupId", groupId)("startDateTime", startDateTime)("finishDateTime", finishDateTime)(
      "discountPercent", discountPercent)("showMainOffer", showMainOffer)("showPurchaseOffer",
                                                                          showPurchaseOffer);
}
void DiscountOfferServiceData::Fields(engine::Archive& a) {
  a("offers", offers)("screenTemplate", screenTemplate)("monthlyDays", monthlyDays);
  a("monthlyPercent", monthlyPercent);
}

DiscountOfferRemoteConfig DiscountOfferServiceData::ConfigFor(const core::DateTime& now) const {
  DiscountOfferRemoteConfig config;
  if (monthlyDays < 1 || offers.empty()) return config;
  const int year = std::stoi(now.Text("yyyy")), month = std::stoi(now.Text("MM"));
  core::DateTime next;
  core::DateTime::Parse(fmt::format("01-{:02}-{}", month % 12 + 1, year + month / 12), "dd-MM-yyyy", next);
  const auto before = [&next](int days) {
    return core::DateTime{next.ticks - days * core::TimeSpan::kDay, next.kind}.Text("dd-MM-yyyy");
  };
  config.eventId = fmt::format("sale_{}_{:02}", year, month);
  config.groupId = offers[size_t(month) % offers.size()]->id;
  config.startDateTime = before(monthlyDays) + " 00:00:00";
  config.finishDateTime = before(1) + " 23:59:59";
  config.discountPercent = monthlyPercent;
  return config;
}

}  // namespace shop
