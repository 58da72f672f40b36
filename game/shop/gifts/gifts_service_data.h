#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"
#include "game/shop/gifts/gift_day_item.h"

namespace shop {

// The gifts of the days, by name.
struct DailyGiftsRemoteConfig {
  std::string id = "bundle_n_1";
  bool scheduleEnabled = true;
  std::vector<std::string> scheduleItems = {"GiftDayItem 1", "GiftDayItem 2", "GiftDayItem 3",
                                            "GiftDayItem 4", "GiftDayItem 5", "GiftDayItem 6",
                                            "GiftDayItem 7"};
  std::vector<int> scheduleMoney = {1000, 1000, 1000, 1000, 1500, 1500, 1500};
  std::vector<int> visibleDays = {2, 4, 7};  // whose gifts are shown early
  void Fields(engine::Archive& a);
};

// Gifts that come after an unasked advert.
class AdvertsGiftsData : public engine::Asset {
 public:
  std::vector<GiftDayItem*> data;
  void Fields(engine::Archive& a) override;
};

class GiftsServiceData : public engine::Asset {
 public:
  std::vector<GiftDayItem*> gifts;  // of the days, without a schedule
  std::vector<GiftDayItem*> giftsDatabase;
  int64_t oneGiftWaitDuration = 86400;  // seconds
  std::vector<GiftPickupItem*> lootBoxes;
  std::vector<AdvertsGiftsData*> advertsGifts;  // they take turns
  void Fields(engine::Archive& a) override;
};

}  // namespace shop
