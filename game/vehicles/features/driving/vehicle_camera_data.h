#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace vehicles {

// The camera that follows a vehicle, a mount or the robot.
class VehicleCameraData : public engine::Asset {
 public:
  float distance = 0;  // metres
  float height = 0;    // metres
  float angle = 0;     // degrees, positive looks down
  float maxAngle = 40;
  float minAngle = 10;
  bool angleControl = false;  // the player may tilt it
  float smooth = -1;          // below 0: the camera's own
  void Fields(engine::Archive& a) override;
};

}  // namespace vehicles
