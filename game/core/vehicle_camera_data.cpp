#include "game/core/vehicle_camera_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(core::VehicleCameraData);

namespace core {

void VehicleCameraData::Fields(engine::Archive& a) {
  a("distance", distance)("height", height)("angle", angle)("maxAngle", maxAngle)("minAngle", minAngle)(
      "angleControl", angleControl)("smooth", smooth);
}

}  // namespace core
