#include "game/core/culling_settings.h"

#include "engine/data/archive.h"

ENGINE_ASSET(core::AutoCullingSettings);

namespace core {

void AutoCullingSettings::Fields(engine::Archive& a) {
  a("cullerType", cullerType)("distance", distance)("activeDayPeriods", activeDayPeriods);
}

}  // namespace core
