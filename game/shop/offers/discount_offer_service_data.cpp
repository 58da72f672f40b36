#include "game/shop/offers/discount_offer_service_data.h"

#include "engine/data/archive.h"
#include "game/shop/offers/discount_offer_group_data.h"

ENGINE_ASSET(shop::DiscountOfferServiceData);

namespace shop {

void DiscountOfferRemoteConfig::Fields(engine::Archive& a) {
  a("eventId", eventId)("groupId", groupId)("startDateTime", startDateTime)("finishDateTime", finishDateTime)(
      "discountPercent", discountPercent)("showMainOffer", showMainOffer)("showPurchaseOffer",
                                                                          showPurchaseOffer);
}
void DiscountOfferServiceData::Fields(engine::Archive& a) { a("offers", offers); }

}  // namespace shop
