#include "game/wanted/police/police_drivers.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/vehicles/features/ai/car_driver_brain.h"
#include "game/wanted/wanted_settings.h"

namespace wanted {

using core::UnitCategory;

const vehicles::DriverSettings* ChasingSettingsFor(const core::UnitSettings& vehicle,
                                                   const WantedSettings& settings) {
  switch (vehicle.unitCategory) {
    case UnitCategory::Boat:
      return settings.boats.driverSettings;
    case UnitCategory::Helicopter:
      return settings.helicopterDriverSettings;
    case UnitCategory::Tank:
      return settings.tankDriverSettings;
    default:
      return settings.driverSettings;
  }
}

PoliceDriver CreateDriverBrain(npc::CarUnit& vehicle, const WantedSettings& settings, const PoliceWorld&,
                               std::function<bool()>) {
  const vehicles::DriverSettings* driving = ChasingSettingsFor(*vehicle.Template(), settings);
  // Not built yet: PoliceBoatDriverBrain with the boat's PoliceBoat, HelicopterDriverBrain with its PoliceHelicopter.
  if (vehicle.Template()->unitCategory == UnitCategory::Tank) {
    vehicle.EnterableVehicle()->Lock();
    // Not built yet: TankDriverBrain with the tank's TankTurret. Until then it only rams.
    return {std::make_shared<vehicles::CarDriverBrain>(driving)};
  }
  return {std::make_shared<vehicles::CarDriverBrain>(driving),
          engine::TheRandom().Chance(settings.vehicleLeftFeatureChance)};
}

}  // namespace wanted
