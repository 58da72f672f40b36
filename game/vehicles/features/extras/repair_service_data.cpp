/*
 * Registers the repair settings as an engine asset and names both of them for the archive.
 */
#include "game/vehicles/features/extras/repair_service_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(vehicles::RepairServiceData);

namespace vehicles {

void RepairServiceData::Fields(engine::Archive& a) {
  a("RepairServiceEnabled", RepairServiceEnabled)("PercentageHealthsToTrigger", PercentageHealthsToTrigger);
}

}  // namespace vehicles
