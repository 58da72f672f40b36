/*
 * Finds the vehicle data by the key of the unit's template; a unit without such data gets 0, as
 * null does.
 */
#include "game/npc/spawning/rest_height.h"

#include "engine/engine.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/vehicles/physics/vehicle_data.h"

namespace npc {

float RestHeightOf(const core::UnitSettings* unit) {
  auto* vehicle = unit ? engine::TheContent().Find<vehicles::VehicleData>(unit->Template().key) : nullptr;
  return vehicle ? vehicle->rootHeight : 0;
}

}  // namespace npc
