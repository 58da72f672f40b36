#pragma once
// A weapon's magazine, filled from the inventory, and its timers. Stands beside the weapon's ItemSettings.

#include "engine/scene/component.h"
#include "game/weapons/kit/i_weapon_status.h"

namespace weapons {

class ItemSettings;

class WeaponStats : public engine::Component, public IWeaponStatus {
 public:
  ItemSettings* itemSettings = nullptr;
  state::WeaponObject* weaponItem = nullptr;  // null when the item is no weapon
  int ammunitionCount = 0;                    // in the magazine
  int deployedAmmoCount = 0;
  float currentFireTimer = 0;   // seconds until the next attack
  float currentReloadTime = 0;  // seconds left of a reload; the whole duration while none is under way

  void Init();  // the magazine is full until it is loaded
  void RefreshStats();

  int GetInventoryAmmoCount() const;
  bool IsEmpty() const { return ammunitionCount < 1; }
  bool CanReload() const;
  void RestoreMagazineCount(int magazineCount);  // from the inventory, up to so many
  void AddAmmo(int value);                       // to the inventory
  void SubtractFiredAmmo(int amount);

  state::WeaponObject* GetWeapon() const override { return weaponItem; }
  state::AmmunitionObject* GetAmmunition() const override;
  bool HasAmmo() const override { return GetAmmunition() != nullptr; }
  int GetAmmoId() const override;
  int GetId() const override;
  int GetAmmoCount() const override { return ammunitionCount; }
  int GetDeployedAmmoCount() const override { return deployedAmmoCount; }
  int GetTotalAmmoCount() const override { return GetAmmoCount() + GetInventoryAmmoCount(); }
  void Load() override;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // Looked up each time: slots come and go, also while the weapon is put away and hears nothing of it.
  state::InventorySlot* AmmoSlot() const;
  void OnSlotsChanged(state::InventorySlot&) { RefreshStats(); }

  engine::Ref<state::InventoryObject> _inventory;
};

}  // namespace weapons
