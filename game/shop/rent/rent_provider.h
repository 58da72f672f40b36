#pragma once

#include <functional>
#include <memory>
#include <vector>

#include <algorithm>
#include "engine/base/event.h"
#include "engine/data/enum.h"
#include "game/core/base/forward.h"

namespace vehicles {
class IEnterableVehicle;
}

namespace shop {

ENGINE_ENUM(OfferItemStatus, Undefined, Prolongated, Purchased, Canceled);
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
  // What is no weapon, or a premium thing without free goes, is not lent; `onSuccess` hears only of plain rents.
  bool TryRentWeapon(state::ItemObject& item, int amount, const std::function<void(RentBase&)>& onSuccess,
                     const std::function<void()>& onCancel, bool skipAd, bool manualCancellation,
                     const RentFinishActionData& finishActionData);
  // At once, whoever asks: an advert has been watched already.
  RentBase& RentWeapon(state::WeaponObject& weapon, int ammo, bool autoReplaceAmmo = false,
                       bool premium = false, bool manualCancellation = false,
                       const RentFinishActionData& finishActionData = {});

  // Not built yet: vehicles.
  bool TryRentVehicle(vehicles::IEnterableVehicle&) {
    return false;
  }  // for an advert, and the player gets in
  void RentVehicleWithoutEnter(vehicles::IEnterableVehicle&) {}
  bool IsVehicleRented(const vehicles::IEnterableVehicle&) const { return false; }
  bool IsVehicleRentProduct(const state::ItemObject&) const { return true; }
  core::SpriteReference GetVehiclePromoIcon(const state::ItemObject& vehicle) const {
    return GetWeaponPromoIcon(vehicle);
  }
  // Not built yet: these start the time of a rent anew; false when there is none.
  bool TryProlongationItemObject(const state::ItemObject*) { return false; }
  bool TryProlongationVehicle(const vehicles::IEnterableVehicle&) { return false; }

 private:
  state::InventoryMachine& _inventory;
  std::vector<std::unique_ptr<RentBase>> _allItems;
};

}  // namespace shop
