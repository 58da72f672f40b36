/*
 * Ties the vehicle catalogue and the save delay to their archive keys.
 */
#include "game/core/garage_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues.h"

ENGINE_ASSET(core::GarageManagerData);

namespace core {

void GarageManagerData::Fields(engine::Archive& a) {
  a("vehiclesDatabase", vehiclesDatabase)("saveUpdateDelay", saveUpdateDelay);
}

}  // namespace core
