#pragma once
// When the game shows an offer by itself, in content/shop/offers.json.

#include <cstdint>
#include <vector>

#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "game/core/base/forward.h"

namespace shop {

ENGINE_ENUM(OfferTriggerEvent, Starting, Playtime, Interstitial, NegativeBalance);

struct OfferImpressionRule {
  ProductItemData* product = nullptr;
  int impressions = 0;   // at most; below 1: any number
  int64_t interval = 0;  // s between two; below 1: none
  OfferTriggerEvent offerTrigger = OfferTriggerEvent::Starting;
  bool onlyOdd = false;  // after an advert: every other time
  void Fields(engine::Archive& a);
};

class OfferImpressionData : public engine::Asset {
 public:
  float startingDelay = 3;                 // s of game time
  int64_t playTimeInterval = 43200;        // s between two offers of the rotation
  int playTimeMinute = 2;                  // of the session, from which they may appear
  std::vector<OfferImpressionRule> rules;  // the first counts most
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace shop
