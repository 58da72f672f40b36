#pragma once
// How fast police drivers may go for those on foot around them.

#include "engine/math/vec.h"

namespace vehicles {
class IVehicle;
}

namespace wanted {

// km/h from which he can stop behind something that moves at this speed (m/s). The distance (m) is from his middle.
float SpeedBehind(float distance, float speed);

// km/h from which it can stop before somebody at this place, unless its bend leads past him.
float SpeedBefore(vehicles::IVehicle& vehicle, engine::Vec3 place);

// km/h at which this vehicle may drive on, forwards or backwards, without touching one of them. Whoever is in its way or
// close beside it steps aside, whatever else he is doing.
float SpeedBehindColleagues(vehicles::IVehicle& vehicle, bool backwards);

}  // namespace wanted
