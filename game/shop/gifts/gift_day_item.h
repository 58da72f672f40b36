#pragma once
// What the game hands out, wherever: gifts of a day, chests, prizes, levels of a pass, quests. GiftsProvider grants it.

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/assets/icon_source.h"
#include "game/core/base/forward.h"

namespace state {
enum class ConsumableType : int;
}

namespace shop {

struct DayContent {
  engine::Asset* item = nullptr;  // an item, a piece of clothing, or a product of the shop
  int count = 0;

  state::ItemObject* AsItem() const;           // null when it is none
  void SetCount(int value) { count = value; }  // for all who read this gift, until the game ends
  void Fields(engine::Archive& a);
};

class GiftDayItem : public engine::Asset {
 public:
  core::SpriteReference iconRef;
  core::WordIDs description = core::kEmptyWord;
  int descriptionCount = 0;  // shown beside it from 1 on
  std::vector<DayContent> items;
  bool presentFullScreen = false;
  int nearbyPedestrians = 0;  // who come with it

  // Made while the game runs. The second one is only shown.
  static std::unique_ptr<GiftDayItem> Create(std::string name, std::vector<DayContent> contents);
  static std::unique_ptr<GiftDayItem> CreateDisplay(std::string name, core::IconSource icon,
                                                    core::WordIDs description, int descriptionCount,
                                                    std::vector<DayContent> contents);

  const std::string& Name() const { return _name.empty() ? Key() : _name; }
  core::IconSource Icon() const { return _displayIcon.Or(iconRef); }
  std::string Description() const;         // "Rockets x3"
  std::string CountOrDescription() const;  // "+3", or the words
  int GetCount() const { return descriptionCount; }
  const std::vector<DayContent>& Contents() const { return items; }
  bool PresentFullScreen() const { return presentFullScreen; }
  int NearbyPedestrians() const { return nearbyPedestrians; }

  bool IsSkin() const;
  int64_t GetConsumableCount(state::ConsumableType type) const;
  void SetConsumableCount(int count, state::ConsumableType type);  // of the first line of it
  state::ItemObject* GetConsumable(state::ConsumableType type) const;
  int64_t GetMoneyValue() const;
  void SetMoneyValue(int count);
  int64_t GetGoldValue() const;
  void SetGoldValue(int count);
  int64_t GetTokenValue() const;
  int64_t GetResourceValue() const;  // the largest of the three
  bool IsResource() const { return GetResourceValue() > 0; }
  core::IconSource GetResourceIcon() const;
  // What stands in the corner of a weapon's picture: its rounds, or the one consumable beside it.
  bool TryGetWeaponCompanion(state::ItemObject*& companion, int& count) const;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;

 private:
  std::string _name;
  core::IconSource _displayIcon;
};

// Something in the world that holds a gift.
class GiftPickupItem : public engine::Asset {
 public:
  state::ItemObject* item = nullptr;  // who holds it has taken the gift
  GiftDayItem* gift = nullptr;
  state::ItemObject* Item() const { return item; }
  GiftDayItem* Gift() const { return gift; }
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace shop
