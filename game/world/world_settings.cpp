#include "game/world/world_settings.h"

#include "engine/data/archive.h"

ENGINE_ASSET(world::WorldSettings);

namespace world {

void WorldSettings::Fields(engine::Archive& a) { a("preloadingExpiration", preloadingExpiration); }

}  // namespace world
