/*
 * Registers the garage settings as an asset and gives the archive the names of its two fields.
 */
#include "game/vehicles/features/garage/garage_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"

ENGINE_ASSET(vehicles::GarageManagerData);

namespace vehicles {

void GarageManagerData::Fields(engine::Archive& a) {
  a("vehiclesDatabase", vehiclesDatabase)("saveUpdateDelay", saveUpdateDelay);
}

}  // namespace vehicles
