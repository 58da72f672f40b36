#pragma once
// Something that lies in the world for the player to take: coins, tokens, weapons, ammunition.

#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/player/i_interactable.h"

namespace world {

class PickupItem : public engine::Component, public player::IInteractable {
 public:
  state::InventoryObject* playerInventory = nullptr;
  state::ItemObject* item = nullptr;
  state::ItemObject* pickupItem =
      nullptr;                    // its mark in the inventory that it has been taken for good; may be none
  int pickAmount = 0;             // at once
  int totalAmount = 0;            // that lies there
  bool needRespawn = false;       // lies there again although it has been taken
  bool showItemOnPickup = false;  // goes into the player's hands

  void SetPickAmount(int amount) { pickAmount = amount; }
  void SetTotalAmount(int amount) { totalAmount = amount; }
  void Interact() override;

  void OnCreated() override;
  void OnEnabled() override;

 private:
  state::SaveMachine* _saveMachine = nullptr;
};

}  // namespace world
