#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace shop {
class GiftPickupItem;
}

namespace world {

// Beside a trigger: a weapon for whoever walks or drives into it. It lies there again whenever the scene begins.
class InteractiveWeaponPickup : public engine::Component {
 public:
  InteractiveWeaponPickup(shop::GiftPickupItem& weapon, shop::GiftPickupItem* ammo)
      : _weapon(weapon), _ammo(ammo) {}

  engine::Event<bool> OnCompleted;
  void OnTriggerEnter(engine::Collider& other) override;

 private:
  shop::GiftPickupItem& _weapon;
  shop::GiftPickupItem* _ammo;  // may be none
};

// Shows a weapon that can be won near by, until the player has it.
class InteractiveWeaponPreview : public engine::Component {
 public:
  InteractiveWeaponPreview(state::InventoryObject& playerInventory, state::ItemObject& weapon)
      : _playerInventory(playerInventory), _weapon(weapon) {}

  void OnCreated() override;
  void OnEnabled() override { HideIfHeld(); }

 private:
  void HideIfHeld();

  state::InventoryObject& _playerInventory;
  state::ItemObject& _weapon;
};

}  // namespace world
