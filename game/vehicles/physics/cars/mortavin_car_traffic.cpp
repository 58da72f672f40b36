// The car's way into traffic and back.

#include "game/vehicles/physics/cars/mortavin_car.h"

namespace vehicles {

// Not built yet: the traffic motor, its recovery and the observation of traffic. No car enters traffic.
void MortavinCar::CreateTraffic() {}
void MortavinCar::ResolveObservationProvider() {}
void MortavinCar::SetObservationPriority(bool) {}
void MortavinCar::ResetTrafficRecovery() {}
void MortavinCar::StepTrafficRecovery(float) {}
bool MortavinCar::CanPrepareTraffic() const { return false; }
VehicleTrafficProgress MortavinCar::TrafficProgress() const { return {}; }
bool MortavinCar::TryStartTraffic(const TrafficPath&, const DriverSettings*, VehicleSimulationToken, bool) {
  return false;
}
bool MortavinCar::TryExtendTraffic(const TrafficPath&, const DriverSettings*, VehicleSimulationToken,
                                   TrafficPath&) {
  return false;
}
bool MortavinCar::TryEnablePassivePhysics() { return false; }
bool MortavinCar::TryRecoverTraffic(const TrafficPath&, VehicleSimulationToken) { return false; }

}  // namespace vehicles
