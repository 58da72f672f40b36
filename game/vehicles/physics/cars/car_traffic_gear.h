#pragma once
// All that a car needs to glide in traffic. It gets it when it first enters traffic, and keeps it.

#include "game/vehicles/physics/traffic/traffic_probes.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_motor.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_observer.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_presentation.h"

namespace vehicles {

class MortavinCar;

struct CarTrafficGear {
  CarTrafficGear(MortavinCar& car, TrafficObservationProvider& provider);

  TrafficVehiclePresentation presentation;
  TrafficRoadProbe road;
  TrafficVehicleObserver observer;
  TrafficRecoveryProbe room;
  TrafficVehicleMotor motor;
};

}  // namespace vehicles
