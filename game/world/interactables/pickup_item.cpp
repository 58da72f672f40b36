/*
 * Gives the player a portion of what lies here at each Interact, has the inventory saved, hides
 * the node once nothing is left and then reports the pick-up.
 */
#include "game/world/interactables/pickup_item.h"

#include <algorithm>

#include "engine/scene/node.h"
#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"

namespace world {

void PickupItem::OnCreated() { _saveMachine = core::ProviderContainer::Instance->SaveMachine; }

void PickupItem::OnEnabled() {
  // Whoever owns the mark has already taken it, so it does not show up again.
  if (!needRespawn && pickupItem && playerInventory->HasPersistentItem(pickupItem))
    GetNode().SetActive(false);
}

void PickupItem::Interact() {
  if (item->isFirstPersonItem) {
    // Leaves before any amount changes, so a second one stays where it is.
    if (playerInventory->HasPersistentItem(item)) return;
    if (showItemOnPickup) playerInventory->Show(item);
  }
  // The last portion may be smaller: of 8 with 5 at once, he gets 5 and then 3.
  pickAmount = std::min(pickAmount, totalAmount);
  totalAmount -= pickAmount;
  playerInventory->AddItem(item, pickAmount);
  // If the mark is the item itself, it has just been added and must not be added twice.
  if (pickupItem && pickupItem != item) {
    playerInventory->AddItem(pickupItem, 1);
    _saveMachine->SilentSave();
  } else {
    _saveMachine->InventoryStorage->RequestFlush();
  }
  if (totalAmount < 1) GetNode().SetActive(false);
  if (auto* game = scene::GamePlayHandler::Instance) game->EventMachine->FireItemPicked(item, pickAmount);
}

}  // namespace world
