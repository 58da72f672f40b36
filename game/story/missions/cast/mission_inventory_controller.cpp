#include "game/story/missions/cast/mission_inventory_controller.h"

#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"

namespace story {

void MissionInventoryController::AddToInventory(const state::ItemCollection& items) {
  state::ItemObject* item = items.item;
  // What is only rented does not count: it would be gone with the rent.
  int held = _inventory.HasPersistentItem(item) ? _inventory.GetSlot(item)->Amount : 0;
  int missing = items.amount - held;
  if (missing <= 0) return;
  _inventory.AddItem(item, missing);
  if (item->isFirstPersonItem) _inventory.Show(item);
  core::UnitSettings* unit = _mapper.GetUnitSettingsByItemObject(item);
  if (unit && core::UnitCategoryExtensions::IsCarGroup(unit->unitCategory)) {
    npc::SpawnTasks::Observe(_spawner.TrySpawnVehicle(unit));
  }
  _eventMachine.FireMissionItemPicked(item, missing);
}

void MissionInventoryController::RemoveFromInventory(const state::ItemObject* item) {
  if (auto slot = _inventory.GetSlot(item)) _inventory.RemoveSlot(*slot);
}

}  // namespace story
