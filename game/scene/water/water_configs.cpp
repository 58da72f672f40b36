#include "game/scene/water/water_configs.h"

#include "engine/data/archive.h"

ENGINE_ASSET(scene::WaterEffectsConfig);
ENGINE_ASSET(scene::FloatingBodiesConfig);

namespace scene {

void WaterEffectsConfig::Fields(engine::Archive& a) { a("SwimSplash", SwimSplash)("SwimLoop", SwimLoop); }
void FloatingBodiesSettings::Fields(engine::Archive& a) {
  a("scanRadius", scanRadius)("scanDepth", scanDepth)("scanInterval", scanInterval)("maxBodies", maxBodies)(
      "density", density)("drag", drag)("impactDrag", impactDrag)("angularDrag", angularDrag)(
      "bobHeight", bobHeight)("bobSpeed", bobSpeed);
}
void FloatingBodiesConfig::Fields(engine::Archive& a) { a("Settings", Settings); }

}  // namespace scene
