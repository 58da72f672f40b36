#pragma once
// Watches a car that was knocked out of traffic, and gives it back once it has rolled calmly along its route for a
// while.

#include <optional>

#include "game/vehicles/physics/simulation/vehicle_simulation.h"

namespace vehicles {

class TrafficVehicleMotor;
struct TrafficRecoverySettings;

class TrafficVehicleRecovery {
 public:
  TrafficVehicleRecovery(VehicleSimulationController& simulation, const TrafficRecoverySettings& settings)
      : _simulation(simulation), _settings(settings) {}

  void Reset() { _observation.reset(); }
  // Call it in every frame, with the game time. True when the car is back in traffic.
  bool TryRecover(TrafficVehicleMotor* motor, const TrafficPath& path, VehicleSimulationToken token,
                  float time);

 private:
  struct Observation {
    VehicleSimulationToken Token;
    const TrafficVehicleMotor* Motor;
    TrafficPath Path;
    float NextCheck, LastCheck;
    std::optional<float> StableDuration;  // none until a check has passed
  };
  bool IsLeftAlone(float time) const;

  VehicleSimulationController& _simulation;
  const TrafficRecoverySettings& _settings;
  std::optional<Observation> _observation;
};

}  // namespace vehicles
