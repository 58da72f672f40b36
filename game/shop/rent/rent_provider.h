#pragma once

#include <functional>
#include <memory>
#include <vector>

#include <algorithm>
#include "engine/base/event.h"
#include "engine/data/enum.h"
#include "game/core/base/forward.h"

namespace shop {

ENGINE_ENUM(OfferItemStatus, Prolongated, Purchased, Canceled);
enum class RentFinishActionType { None, ShowOffer };
struct RentFinishActionData {
  RentFinishActionType Action = RentFinishActionType::None;
  ProductItemData* Offer = nullptr;
};

// What the player holds for a while.
class RentBase : public engine::Tracked {
 public:
  RentBase(state::InventoryMachine& inventory, std::vector<state::ItemObject*> items)
      : _inventory(inventory), _items(std::move(items)) {}
  void ForceFinish();
  bool Holds(const state::ItemObject* item) const { return std::ranges::count(_items, item) > 0; }

 private:
  state::InventoryMachine& _inventory;
  std::vector<state::ItemObject*> _items;
};

// Lends weapons until the scene ends. Not built yet: a rent's time and its offers, vehicles, premium tries and
// adverts; what would need an advert is cancelled.
class RentProvider : public engine::Tracked {
 public:
  explicit RentProvider(state::InventoryMachine& inventory) : _inventory(inventory) {}
  void Dispose();

  engine::Event<> OnPremiumWeaponPickedEvent, OnRentConfigUpdated;

  engine::Event<ProductItemData*, OfferItemStatus> OnOfferItemHandledEvent;

  RentBase* IsRentingProduct(const state::ItemObject* item) const {
    auto found = std::ranges::find_if(_allItems, [item](const auto& rent) { return rent->Holds(item); });
    return found == _allItems.end() ? nullptr : found->get();
  }
  void NotifyRentOffer(RentBase&) { OnOfferItemHandledEvent(nullptr, OfferItemStatus::Canceled); }

  bool IsWeaponRentProduct(const state::ItemObject&) const { return true; }
  core::SpriteReference GetWeaponPromoIcon(const state::ItemObject& weapon) const;
  // False, and neither callback, for what is no weapon.
  bool TryRentWeapon(state::ItemObject& item, int amount, const std::function<void(RentBase&)>& onSuccess,
                     const std::function<void()>& onCancel, bool skipAd, bool manualCancellation,
                     const RentFinishActionData& finishActionData);

 private:
  state::InventoryMachine& _inventory;
  std::vector<std::unique_ptr<RentBase>> _allItems;
};

}  // namespace shop
