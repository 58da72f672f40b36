#include "game/wanted/police/police_drivers.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/vehicles/features/ai/car_driver_brain.h"
#include "game/vehicles/features/ai/helicopter_driver_brain.h"
#include "game/vehicles/features/ai/police_boat_driver_brain.h"
#include "game/vehicles/features/ai/tank_driver_brain.h"
#include "game/vehicles/physics/boats/police_boat.h"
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

PoliceDriver CreateDriverBrain(npc::CarUnit& vehicle, const WantedSettings& settings,
                               const PoliceWorld& world, std::function<bool()> isPlayerSeen) {
  const vehicles::DriverSettings* driving = ChasingSettingsFor(*vehicle.Template(), settings);
  const engine::Node& node = *vehicle.Transform();
  switch (vehicle.Template()->unitCategory) {
    case UnitCategory::Boat: {
      auto skipper = std::make_shared<vehicles::PoliceBoatDriverBrain>(driving, world.player);
      if (auto* boat = node.GetComponent<vehicles::PoliceBoat>())
        skipper->Init(boat, std::move(isPlayerSeen));
      return {skipper};
    }
    case UnitCategory::Helicopter: {
      auto pilot = std::make_shared<vehicles::HelicopterDriverBrain>(driving, world.player);
      if (auto* gun = node.GetComponent<vehicles::PoliceHelicopter>())
        pilot->Init(*gun, &world.damage, &world.effects);
      return {pilot};
    }
    case UnitCategory::Tank: {
      auto gunner = std::make_shared<vehicles::TankDriverBrain>(driving, world.player);
      if (auto* turret = node.GetComponent<vehicles::TankTurret>())
        gunner->Init(*turret, &world.damage, &world.effects);
      vehicle.EnterableVehicle()->Lock();
      return {gunner};
    }
    default:
      return {std::make_shared<vehicles::CarDriverBrain>(driving),
              engine::TheRandom().Chance(settings.vehicleLeftFeatureChance)};
  }
}

}  // namespace wanted
