#include "game/world/interactables/pickups/weapon_pickups.h"

#include "engine/scene/node.h"
#include "game/core/start/provider_container.h"
#include "game/shop/gifts/gifts_provider.h"
#include "game/skins/items/map_item_skins.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"
#include "game/world/interactables/surroundings.h"

namespace world {

void InteractiveWeaponPickup::OnTriggerEnter(engine::Collider& other) {
  if (!IsActive() || !IsMovingPlayer(other)) return;  // a car comes with several colliders in one step
  shop::GiftsProvider& gifts = *core::ProviderContainer::Instance->GiftsProvider;
  gifts.ApplyPickupGift(_weapon, 1);
  if (_ammo) gifts.ApplyPickupGift(*_ammo, 1);
  core::ProviderContainer::Instance->SaveMachine->InventoryStorage->RequestFlush();
  PlayEffect(core::EffectName::SoundPowerUp, GetNode().Position());
  GetNode().SetActive(false);
  OnCompleted(true);
}

void InteractiveWeaponPreview::OnCreated() {
  skins::MapItemSkins::RegisterWeaponOf(GetNode(), _weapon);
  for (auto* event : {&_playerInventory.OnLoaded, &_playerInventory.OnCreated}) {
    event->Add(this, [this](state::InventorySlot& slot) {
      if (slot.Item == &_weapon) HideIfHeld();
    });
  }
}

void InteractiveWeaponPreview::HideIfHeld() {
  if (_playerInventory.HasAnyItem(&_weapon)) GetNode().SetActive(false);
}

}  // namespace world
