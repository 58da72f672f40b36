#include "game/world/culling/culling_settings.h"

#include "engine/data/archive.h"
#include "engine/data/enum.h"

ENGINE_ASSET(world::AutoCullingSettings);

namespace world {

// The kinds of core::CullerType as content names them, each as the number of its bit.
ENGINE_ENUM(CulledPart, Activation = 1, Lights, Rigidbodies, Colliders, NavMeshObstacles, Renderers);

void AutoCullingSettings::Fields(engine::Archive& a) {
  std::vector<CulledPart> parts;
  for (int bit = int(CulledPart::Activation); bit <= int(CulledPart::Renderers); ++bit) {
    if (Has(cullerType, core::CullerType(1 << bit))) parts.push_back(CulledPart(bit));
  }
  a("cullerType", parts);
  cullerType = core::CullerType::None;
  for (CulledPart part : parts) cullerType = cullerType | core::CullerType(1 << int(part));
  a("distance", distance)("activeDayPeriods", activeDayPeriods);
}

}  // namespace world
