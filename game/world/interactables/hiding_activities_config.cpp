/*
 * Registers HidingActivitiesConfig as an engine asset and names its one field for the archive.
 */
#include "game/world/interactables/hiding_activities_config.h"

#include "engine/data/archive.h"

ENGINE_ASSET(world::HidingActivitiesConfig);

namespace world {

void HidingActivitiesConfig::Fields(engine::Archive& a) { a("LockedMaterial", LockedMaterial); }

}  // namespace world
