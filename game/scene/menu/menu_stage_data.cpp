#include "game/scene/menu/menu_stage_data.h"

#include "engine/data/archive.h"
#include "game/vehicles/model/vehicle_shape.h"
#include "game/world/city/parts.h"

ENGINE_ASSET(scene::MenuStageData);

namespace scene {

void StageProp::Fields(engine::Archive& a) {
  a("kind", kind)("at", at)("yaw", yaw)("scale", scale)("variant", variant)("size", size)("color", color);
}

void MenuStageData::Fields(engine::Archive& a) {
  a("hour", hour)("sunYaw", sunYaw)("fillColor", fillColor)("fillStrength", fillStrength)(
      "fillPitch", fillPitch)("fillYaw", fillYaw)("eye", eye)("pitch", pitch)("fieldOfView", fieldOfView)(
      "drift", drift)("driftTime", driftTime)("driftFocus", driftFocus)("person", person)(
      "personYaw", personYaw)("firstWave", firstWave)("waveEvery", waveEvery)("glance", glance)("car", car)(
      "carColor", carColor)("carAt", carAt)("carYaw", carYaw)("wheel", wheel)("wheelYaw", wheelYaw)("props",
                                                                                                    props);
}

void MenuStageData::Check(const std::function<void(std::string)>& report) const {
  if (!vehicles::FindVehicleShape(car)) report("car: there is no vehicle \"" + car + "\"");
  if (driftTime <= 0) report("driftTime: must be above 0");
  for (const StageProp& prop : props) {
    if (!world::Recipes::FindProp(prop.kind) && !world::Recipes::FindBuilding(prop.kind))
      report("props: there is no kind \"" + prop.kind + "\"");
  }
}

}  // namespace scene
