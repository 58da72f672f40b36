/*
 * Keeps the rounds in a weapon's magazine apart from those in the inventory, and moves them from
 * one to the other. Init must come first, since it finds the item and the inventory; Load then
 * replaces the provisional full magazine with rounds that the player really has. While enabled, it
 * answers inventory changes by resetting the reload time and telling its listeners.
 */
#include "game/weapons/kit/weapon_stats.h"

#include <algorithm>

#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"
#include "game/weapons/kit/item_settings.h"

namespace weapons {

void WeaponStats::Init() {
  itemSettings = &GetNode().Require<ItemSettings>();
  _inventory = itemSettings->playerInventory;
  weaponItem = dynamic_cast<state::WeaponObject*>(itemSettings->item);
  if (weaponItem) ammunitionCount = weaponItem->maxMagazineSize;
  // Enabled before Init, it had no inventory to listen to, so the subscription is made up for
  // here.
  if (IsActive()) OnEnabled();
}

void WeaponStats::OnEnabled() {
  if (!_inventory) return;
  for (auto* event : {&_inventory->OnLoaded, &_inventory->OnCreated, &_inventory->OnRemoved})
    event->Add(this, &WeaponStats::OnSlotsChanged);
}

void WeaponStats::OnDisabled() {
  if (!_inventory) return;
  for (auto* event : {&_inventory->OnLoaded, &_inventory->OnCreated, &_inventory->OnRemoved})
    event->Remove(this, &WeaponStats::OnSlotsChanged);
}

state::AmmunitionObject* WeaponStats::GetAmmunition() const {
  return weaponItem ? weaponItem->ammunitionType : nullptr;
}
// Needs an ammunition type: ask HasAmmo() first.
int WeaponStats::GetAmmoId() const { return GetAmmunition()->id; }
int WeaponStats::GetId() const { return itemSettings->item->id; }

state::InventorySlot* WeaponStats::AmmoSlot() const {
  return HasAmmo() ? _inventory->GetSlot(GetAmmunition()).get() : nullptr;
}

int WeaponStats::GetInventoryAmmoCount() const {
  const state::InventorySlot* slot = AmmoSlot();
  return slot ? slot->Amount : 0;
}

void WeaponStats::RefreshStats() {
  if (!weaponItem) return;
  currentReloadTime = weaponItem->reloadDuration;
  OnAmmoSlotUpdatedEvent();
}

bool WeaponStats::CanReload() const {
  return weaponItem && ammunitionCount < weaponItem->maxMagazineSize && GetInventoryAmmoCount() > 0;
}

void WeaponStats::RestoreMagazineCount(int magazineCount) {
  // With 11 of 12 in the magazine and 20 in the inventory, one round moves; with 0 and 5, five do.
  int shots = std::min(GetInventoryAmmoCount(), magazineCount - ammunitionCount);
  ammunitionCount += shots;
  AddAmmo(-shots);
}

void WeaponStats::AddAmmo(int value) {
  if (state::InventorySlot* slot = AmmoSlot()) slot->AddAmount(value);
}

void WeaponStats::SubtractFiredAmmo(int amount) {
  ammunitionCount -= amount;
  OnAmmoChangedEvent(amount);
}

// Listeners hear of it when the magazine is right: a gun in the hand would start to reload before.
void WeaponStats::Load() {
  if (!weaponItem) return;
  // The rounds from Init were taken from no slot, so they must not count towards the fill.
  ammunitionCount = 0;
  RestoreMagazineCount(weaponItem->maxMagazineSize);
  RefreshStats();
}

}  // namespace weapons
