#include "game/npc/traffic/riders_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/npc/spawning/spawn_settings.h"
#include "game/vehicles/features/driving/driver_settings.h"

ENGINE_ASSET(npc::RidersManagerData);

namespace npc {

void RidersManagerData::Fields(engine::Archive& a) {
  a("vehiclesCatalog", vehiclesCatalog)("catalog", catalog)("driverSettings", driverSettings)(
      "settings", settings)("spawn", spawn);
}

}  // namespace npc
