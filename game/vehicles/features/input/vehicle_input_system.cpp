#include "game/vehicles/features/input/vehicle_input_system.h"

namespace vehicles {

void VehicleInputSystem::ResetInput() {
  Horizontal = Vertical = HorizontalSecondary = VerticalSecondary = HorizontalAir = VerticalAir = 0;
  CameraDeltaX = CameraDeltaY = 0;
  Braking = Shifting = SpeedUp = SpeedDown = SecondaryFire = false;
}

void VehicleInputSystem::Init() {
  ResetInput();
  CrosshairPosition = {};
}

}  // namespace vehicles
