/*
 * Lets each gift be had once, with the marker item in the inventory as the only lasting record.
 * Claim hands the gift over and then calls SetReceived, which removes the node; finding the marker
 * on being enabled, or hearing of it from the inventory, leads to the same SetReceived. A chest
 * claims when its opening has ended, a trigger when the player moves into it.
 */
#include "game/world/interactables/pickups/gift_pickups.h"

#include <utility>

#include "engine/scene/node.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/state/inventory/inventory_object.h"
#include "game/ui/animation/abstract_runnable.h"
#include "game/world/interactables/surroundings.h"

namespace world {

void OneTimeGift::Claim() {
  auto* game = scene::GamePlayHandler::Instance;
  // Without a city it leaves before anything is marked, so the gift is not lost.
  if (_isReceived || !game || !game->GiftsController) return;
  PlayEffect(core::EffectName::GiftCollectEffect, GetNode().Position() + engine::Vec3::Up() * 0.5f);
  game->GiftsController->Pickup(_pickupItem);
  SetReceived();
}

bool OneTimeGift::WasHad() const { return _isReceived || _playerInventory.HasAnyItem(_pickupItem.item); }

void OneTimeGift::SetReceived() {
  // Several ways lead here, and handing over the gift may itself set off one of them; the exchange
  // lets only the first destroy the node.
  if (!std::exchange(_isReceived, true)) GetNode().Destroy();
}

void GiftChest::OnCreated() {
  // The inventory may be loaded only after the chest has been enabled, when OnEnabled could not
  // see the marker yet.
  _playerInventory.OnLoaded.Add(this, &GiftChest::OnLoaded);
  if (openAnimation) openAnimation->Events().onComplete.Add(this, &GiftChest::OnOpened);
}

void GiftChest::OnEnabled() {
  if (_playerInventory.HasPersistentItem(_pickupItem.item)) SetReceived();
}

void GiftChest::OnLoaded(state::InventorySlot& slot) {
  // A loaded slot may be empty, and that does not count as having had the gift.
  if (slot.Item == _pickupItem.item && slot.Amount > 0) SetReceived();
}

// Every opening that ends gives the gift, so there must be only one.
void GiftChest::Interact() {
  if (std::exchange(_isUsed, true)) return;
  // Without an animation nothing would call OnOpened later, so it is called at once.
  openAnimation ? openAnimation->Run() : OnOpened();
}

void InteractiveGiftPickupTrigger::OnCreated() {
  for (auto* event : {&_playerInventory.OnRemoved, &_playerInventory.OnLoaded, &_playerInventory.OnCreated})
    event->Add(this, &InteractiveGiftPickupTrigger::OnSlot);
}

void InteractiveGiftPickupTrigger::OnEnabled() {
  if (_playerInventory.HasAnyItem(_pickupItem.item)) SetReceived();
}

void InteractiveGiftPickupTrigger::OnSlot(state::InventorySlot& slot) {
  // The amount does not matter: even a marker that is being removed shows that he had the gift.
  if (slot.Item == _pickupItem.item) SetReceived();
}

void InteractiveGiftPickupTrigger::OnTriggerEnter(engine::Collider& other) {
  if (IsMovingPlayer(other)) Claim();
}

}  // namespace world
