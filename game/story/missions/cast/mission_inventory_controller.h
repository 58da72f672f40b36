#pragma once
// Gives and takes the items of missions.

#include "game/core/base/forward.h"

namespace state {
class EventMachine;
class InventoryMapperProvider;
class InventoryObject;
struct ItemCollection;
}  // namespace state
namespace vehicles {
class ManualSpawnerController;
}

namespace story {

class MissionInventoryController {
 public:
  MissionInventoryController(vehicles::ManualSpawnerController& spawner,
                             const state::InventoryMapperProvider& mapper, state::InventoryObject& inventory,
                             state::EventMachine& eventMachine)
      : _spawner(spawner), _mapper(mapper), _inventory(inventory), _eventMachine(eventMachine) {}

  // Tops up to the amount. A weapon goes into the player's hands, a car drops onto the road near him.
  void AddToInventory(const state::ItemCollection& items);
  void RemoveFromInventory(const state::ItemObject* item);

 private:
  vehicles::ManualSpawnerController& _spawner;
  const state::InventoryMapperProvider& _mapper;
  state::InventoryObject& _inventory;
  state::EventMachine& _eventMachine;
};

}  // namespace story
