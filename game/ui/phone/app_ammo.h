#pragma once
// The page that sells ammunition for the weapons that the player owns.

#include "game/core/assets/icon_scope.h"
#include "game/ui/phone/ammo_views.h"

namespace scene {
class PaycheckHandler;
}  // namespace scene

namespace ui {

class PhoneScreen;

class AppAmmo : public engine::Tracked {
 public:
  AppAmmo(const weapons::IItemManager& itemManager, scene::PaycheckHandler& paycheckHandler,
          const state::InventorySettings& inventory, const state::InventoryMapperProvider& mapper);
  void Bind(PhoneScreen& phone);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }
  void CreateContent();

 private:
  std::vector<const state::WeaponObject*> GetWeaponsWithAmmo() const;
  const state::PurchasableObject* PackOf(const AmmoItemView* row) const;  // null without a row or a pack
  void OnItemClicked(AmmoItemView& row);
  void OnBuySimple();
  void OnBuyRewarded();
  void UpdateDiscountAvailability(bool available);

  const state::InventorySettings& _inventory;
  scene::PaycheckHandler& _paycheckHandler;
  const state::InventoryMapperProvider& _mapper;
  core::IconScope _icons{"PhoneAmmo"};
  const AmmoListItemContext _context;
  std::vector<engine::Ref<AmmoItemView>> _items;  // those with a pack
  engine::Ref<PhoneScreen> _phone;
  engine::Ref<AmmoDetailsView> _details;
  engine::Ref<AmmoItemView> _selectedItem;
  core::Subscriptions _listening;
};

}  // namespace ui
