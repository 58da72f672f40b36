#pragma once
// How fast police drivers may go for the officers on foot around them.

namespace vehicles {
class IVehicle;
}

namespace wanted {

// km/h from which he can stop behind something that moves at this speed (m/s). The distance (m) is from his middle.
float SpeedBehind(float distance, float speed);

// km/h at which this vehicle may drive on, forwards or backwards, without touching one of them. Whoever is in its way or
// close beside it steps aside, whatever else he is doing.
float SpeedBehindColleagues(vehicles::IVehicle& vehicle, bool backwards);

}  // namespace wanted
