#include "game/world/interactables/pickups/mission_pickup.h"

#include "engine/scene/node.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"

namespace world {

void MissionPickup::OnCreated() {
  _playerInventory.OnRemoved.Add(this, [this](state::InventorySlot& slot) {
    if (slot.Item == &missionItem) GetNode().SetActive(true);
  });
  _playerInventory.OnLoaded.Add(this, [this](state::InventorySlot& slot) {
    if (slot.Item == &missionItem && slot.Amount > 0) GetNode().SetActive(false);
  });
}

void MissionPickup::OnEnabled() {
  if (_playerInventory.HasPersistentItem(&missionItem)) GetNode().SetActive(false);
}

void MissionPickup::Interact() {
  if (!IsActive()) return;
  GetNode().SetActive(false);
  _playerInventory.AddItem(&missionItem, 1);
  if (inventoryItem) GiveInventoryItem();
  if (needNotification) Notify();
}

void MissionPickup::GiveInventoryItem() {
  if (inventoryItem->isFirstPersonItem) {
    if (_playerInventory.HasPersistentItem(inventoryItem)) return;
    if (inventoryShowOnPickup) _playerInventory.Show(inventoryItem);
  }
  _playerInventory.AddItem(inventoryItem, inventoryItemAmount);
  auto* game = scene::GamePlayHandler::Instance;
  if (!game) return;
  game->EventMachine->FireMissionItemPicked(inventoryItem, inventoryItemAmount);
  game->SaveMachine->InventoryStorage->RequestFlush();
}

void MissionPickup::Notify() {
  if (auto* game = scene::GamePlayHandler::Instance) game->EventMachine->FireSuccessNotify(pickupTitle);
}

}  // namespace world
