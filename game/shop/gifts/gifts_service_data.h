#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace shop {

struct DayContent {
  state::ItemObject* item = nullptr;
  int count = 0;
  void Fields(engine::Archive& a);
};
class GiftDayItem : public engine::Asset {
 public:
  core::SpriteReference iconRef;
  core::WordIDs description = core::kEmptyWord;
  int descriptionCount = 0;
  std::vector<DayContent> items;
  bool presentFullScreen = false;
  int nearbyPedestrians = 0;

  int64_t GetMoneyValue() const;
  int64_t GetTokenValue() const;
  void Fields(engine::Archive& a) override;
};
// Something in the world that holds a gift.
class GiftPickupItem : public engine::Asset {
 public:
  state::ItemObject* item = nullptr;
  GiftDayItem* gift = nullptr;
  void Fields(engine::Archive& a) override;
};

struct DailyGiftsRemoteConfig {
  std::string id = "bundle_n_1";
  bool scheduleEnabled = true;
  std::vector<std::string> scheduleItems = {"GiftDayItem 1", "GiftDayItem 2", "GiftDayItem 3",
                                            "GiftDayItem 4", "GiftDayItem 5", "GiftDayItem 6",
                                            "GiftDayItem 7"};
  std::vector<int> scheduleMoney = {1000, 1000, 1000, 1000, 1500, 1500, 1500};
  std::vector<int> visibleDays = {2, 4, 7};
  void Fields(engine::Archive& a);
};

// Not built yet: the gifts' screen and the gifts for adverts.
class GiftsServiceData : public engine::Asset {
 public:
  std::vector<GiftDayItem*> gifts;  // without a schedule
  std::vector<GiftDayItem*> giftsDatabase;
  int64_t oneGiftWaitDuration = 86400;  // seconds
  std::vector<GiftPickupItem*> lootBoxes;
  void Fields(engine::Archive& a) override;
};

}  // namespace shop
