#pragma once
// Why the player leaves a vehicle. Reports hold the numbers.

#include "engine/data/enum.h"

namespace state {

ENGINE_ENUM(VehicleExitReason, None, PlayerInput, RentFinished, Arrested, Killed, MiniGameFinished,
            MiniGameVehicleReplace, OrderQuitAccept, AutoTransfer, Sunk, Capsized);

}  // namespace state
