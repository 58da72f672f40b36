#include "game/shop/segments/new_monetization_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(shop::NewMonetizationData);

namespace shop {

void OfferMaxShowsData::Fields(engine::Archive& a) { a("ProductName", ProductName)("Shows", Shows); }
void NewMonetizationRemoteData::Fields(engine::Archive& a) {
  a("OffersShowsMaxPerSession", OffersShowsMaxPerSession)("OfferMaxShowsData", OfferMaxShowsData);
}
void NewMonetizationData::Fields(engine::Archive& a) {
  a("minTimeBetweenOffers", minTimeBetweenOffers)("defaultRemoteData", defaultRemoteData);
}

}  // namespace shop
