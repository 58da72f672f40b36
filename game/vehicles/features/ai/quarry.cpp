/*
 * Asks its two functions anew at each call, so the answers follow the player from his feet into a
 * vehicle and back.
 */
#include "game/vehicles/features/ai/quarry.h"

#include "engine/scene/node.h"
#include "game/player/player_handler.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace vehicles {

// Both functions keep a reference, so the handler must outlive this quarry and its copies.
Quarry::Quarry(player::PlayerHandler& playerHandler)
    : Quarry([&playerHandler] { return playerHandler.GetMovingTransform(); },
             [&playerHandler] { return playerHandler.IsWanted(); }) {}

engine::Vec3 Quarry::Position() const { return _node()->Position(); }

engine::Vec3 Quarry::AimPoint(engine::Vec3 shiftingShotRobot) const {
  const auto* vehicle = _node()->GetComponent<IVehicle>();
  bool isRobot = vehicle && vehicle->GetVehicleType() == VehicleType::Robot;
  return isRobot ? Position() + shiftingShotRobot : Position();
}

}  // namespace vehicles
