#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace shop {

struct OfferMaxShowsData {
  std::string ProductName;
  int Shows = 0;  // in one run; 0: any number
  void Fields(engine::Archive& a);
};
struct NewMonetizationRemoteData {
  int OffersShowsMaxPerSession = 2;
  std::vector<::shop::OfferMaxShowsData> OfferMaxShowsData;
  void Fields(engine::Archive& a);
};
class NewMonetizationData : public engine::Asset {
 public:
  float minTimeBetweenOffers = 30;  // seconds
  NewMonetizationRemoteData defaultRemoteData;
  float MinTimeBetweenOffers() const { return minTimeBetweenOffers; }
  const NewMonetizationRemoteData& DefaultRemoteData() const { return defaultRemoteData; }
  void Fields(engine::Archive& a) override;
};

}  // namespace shop
