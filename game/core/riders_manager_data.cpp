/*
 * Registers the riders' data as an asset and binds its catalogues, settings and spawn flag to the
 * archive.
 */
#include "game/core/riders_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues.h"
#include "game/core/driver_settings.h"
#include "game/core/spawn_settings.h"

ENGINE_ASSET(core::RidersManagerData);

namespace core {

void RidersManagerData::Fields(engine::Archive& a) {
  a("vehiclesCatalog", vehiclesCatalog)("catalog", catalog)("driverSettings", driverSettings)(
      "settings", settings)("spawn", spawn);
}

}  // namespace core
