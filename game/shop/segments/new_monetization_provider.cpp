#include "game/shop/segments/new_monetization_provider.h"

#include <algorithm>

#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/shop/catalogue/product_item_data.h"

namespace shop {

int NewMonetizationProvider::GetOfferMaxShows(const ProductItemData& product) const {
  const auto& limits = core::ConfigProvider::Config->NewMonetizationData.OfferMaxShowsData;
  auto found = std::ranges::find(limits, product.ProductName(), &OfferMaxShowsData::ProductName);
  return found == limits.end() ? product.maxShowsPerSession : found->Shows;
}
float NewMonetizationProvider::MinTimeBetweenOffers() const { return _data->minTimeBetweenOffers; }

}  // namespace shop
