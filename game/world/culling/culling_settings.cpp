#include "game/world/culling/culling_settings.h"

#include "engine/data/archive.h"

ENGINE_ASSET(world::AutoCullingSettings);

namespace world {

void AutoCullingSettings::Fields(engine::Archive& a) {
  a("cullerType", cullerType)("distance", distance)("activeDayPeriods", activeDayPeriods);
}

}  // namespace world
