#include "game/vehicles/features/driving/vehicle_camera_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(vehicles::VehicleCameraData);

namespace vehicles {

void VehicleCameraData::Fields(engine::Archive& a) {
  a("distance", distance)("height", height)("angle", angle)("maxAngle", maxAngle)("minAngle", minAngle)(
      "angleControl", angleControl)("smooth", smooth);
}

}  // namespace vehicles
