#pragma once

#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/player/i_interactable.h"

namespace world {

// What a mission wants found. It lies there while the player doesn't own its item, so also again when a mission has
// taken that from him.
class MissionPickup : public engine::Component, public player::IInteractable {
 public:
  MissionPickup(state::InventoryObject& playerInventory, state::ItemObject& missionItem)
      : missionItem(missionItem), _playerInventory(playerInventory) {}

  state::ItemObject& missionItem;
  core::WordIDs pickupTitle = core::kEmptyWord;
  bool needNotification = false;
  state::ItemObject* inventoryItem = nullptr;  // comes with it; may be none
  int inventoryItemAmount = 0;
  bool inventoryShowOnPickup = false;  // goes into his hands

  core::WordIDs PickupTitle() const { return pickupTitle; }
  void Interact() override;
  void Notify();

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void GiveInventoryItem();

  state::InventoryObject& _playerInventory;
};

}  // namespace world
