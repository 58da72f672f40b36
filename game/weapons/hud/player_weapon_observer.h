#pragma once
// Follows the weapon in the player's hand: shows the buttons that it has a use for, sells ammunition when it
// has run dry, and tells of every change of its ammunition.

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace player {
class UIManager;
}
namespace scene {
class PaycheckHandler;
}

namespace weapons {

class ItemManager;
class ItemSettings;
class IWeaponStatus;

class PlayerWeaponObserver : public engine::Tracked {
 public:
  engine::Event<const state::PurchasableObject&> OnReloadShowEvent;
  engine::Event<state::WeaponObject&> WeaponShooted;  // also when he buys, reloads or picks up

  void Init(ItemManager& itemManager, state::InventoryMapperProvider& mapperProvider,
            state::InventoryMachine& inventoryMachine, state::EventMachine& eventMachine,
            scene::PaycheckHandler& paycheck);
  void Starting() { FollowHeldWeapon(); }
  void AddListeners();
  void RemoveListeners();

  bool IsCurrentWeaponChargeable() const;
  int GetAmmunitionPrice(const state::PurchasableObject& lot) const;  // double for a weapon that is not his

 private:
  void FollowHeldWeapon();
  void InitializeWeapon(IWeaponStatus* status);
  void DisposeWeapon();
  void OnRefreshUI();
  void LockVisibilityControl() { _isLocked = true; }
  void UnlockVisibilityControl();
  void OnWeaponChanged(ItemSettings*) { FollowHeldWeapon(); }
  void OnWeaponAmmoChanged(int) { OnWeaponAmmoSlotUpdated(); }
  void OnInventoryAmmoChanged(state::InventorySlot&, int) { OnWeaponAmmoSlotUpdated(); }
  void OnWeaponAmmoSlotUpdated();
  const state::PurchasableObject* AmmunitionLot() const;
  void OnFreeAmmoCharge();
  bool ExtendRent() const;
  void OnAdAmmoCharge();

  engine::Ref<ItemManager> _itemManager;
  engine::Ref<player::UIManager> _uiManager;
  state::InventoryMapperProvider* _mapperProvider = nullptr;
  state::InventoryMachine* _inventoryMachine = nullptr;
  state::EventMachine* _eventMachine = nullptr;
  scene::PaycheckHandler* _paycheck = nullptr;
  engine::Ref<IWeaponStatus> _currentWeapon;
  bool _refreshed = false;  // the HUD, for this weapon
  bool _isEmpty = false;
  bool _isLocked = false;  // the HUD is in a state in which its buttons are left alone
  core::Subscriptions _listening;
};

}  // namespace weapons
