/*
 * Decides whether a vehicle item is absent from the world by asking about the spawn in progress,
 * the vehicle being driven, the manually called ones and those in garages. One hit is enough to
 * refuse.
 */
#include "game/machines/dreams/trade_in/trade_in_availability.h"

#include <algorithm>

#include "game/npc/roles/simple_roles.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/vehicles/features/garage/garage_handler.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"

namespace machines {

bool DreamMachineTradeInAvailability::IsAvailable(const state::ItemObject& vehicle) const {
  // Compares by inventory item, not by unit, so different unit settings that map to the same item
  // count as the same vehicle.
  auto isOne = [&](const core::UnitSettings* unit) {
    return unit && _mapper.GetItemObjectByUnitSettings(unit) == &vehicle;
  };
  const core::UnitSettings* unit = _mapper.GetUnitSettingsByItemObject(&vehicle);
  if (unit && _spawner.IsSpawning(unit)) return false;
  if (npc::UnitData* driven = _player.GetCurrentVehicleData(); driven && isOne(driven->settings))
    return false;
  // An entry without a car or template matches nothing and does not block the sale.
  auto stands = [&](const npc::CarUnit* car) { return car && isOne(car->Template()); };
  return std::ranges::none_of(_spawner.SpawnedVehicles(),
                              [&](auto& called) { return stands(called->GetConcreteUnit()); }) &&
         std::ranges::none_of(_garages.GetSpawnedVehicles(), stands);
}

}  // namespace machines
