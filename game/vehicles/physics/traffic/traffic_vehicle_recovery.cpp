/*
 * Checks at intervals whether a car in passive physics is undisturbed and fits its route, and adds
 * up how long that has lasted. One failed check starts the count again. When it has lasted long
 * enough, the motor is prepared first and the simulation switched to traffic after that.
 */
#include "game/vehicles/physics/traffic/traffic_vehicle_recovery.h"

#include "engine/physics/rigid_body.h"
#include "game/vehicles/physics/simulation/vehicle_simulation_controller.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_motor.h"

namespace vehicles {

// Waiting forces count as a disturbance too, even before they have moved the body.
bool TrafficVehicleRecovery::IsLeftAlone(float time) const {
  const engine::RigidBody& body = _simulation.Body();
  return time - _simulation.LastImpactTime() >= _settings.ImpactDelay && !body.IsKinematic() &&
         body.PendingForce().SqrLength() <= 0.0001f && body.PendingTorque().SqrLength() <= 0.0001f;
}

bool TrafficVehicleRecovery::TryRecover(TrafficVehicleMotor* motor, const TrafficPath& path,
                                        VehicleSimulationToken token, float time) {
  if (!_settings.IsValid() || !motor || !std::isfinite(time) || !_simulation.CanUpdateTrafficRoute(token) ||
      !_simulation.IsTrafficEligible() || _simulation.Mode() != VehicleSimulationMode::PassivePhysics) {
    Reset();
    return false;
  }
  // Another token, motor or path, or a clock that ran back, makes the old count worthless. The
  // first check then waits for the impact delay.
  if (!_observation || !_simulation.IsCurrent(_observation->Token) || _observation->Motor != motor ||
      _observation->Path != path || time < _observation->LastCheck) {
    _observation = Observation{token, motor, path, time + _settings.ImpactDelay, time, {}};
  }
  Observation& watch = *_observation;
  if (time < watch.NextCheck) return false;

  const float gap = time - std::exchange(watch.LastCheck, time);
  watch.NextCheck = time + _settings.CheckInterval;
  if (gap > 2 * _settings.CheckInterval) watch.StableDuration.reset();  // nobody saw what happened meanwhile

  const VehicleMotionState motion = _simulation.CaptureMotion();
  float distance = 0;
  if (!IsLeftAlone(time) || !motor->TryPrepareRecovery(path, motion, distance)) {
    watch.StableDuration.reset();
    return false;
  }
  // The first good check starts at 0. With an interval of 0.25 s and a stable time of 1 s, it
  // takes five good checks in a row.
  watch.StableDuration =
      watch.StableDuration ? *watch.StableDuration + std::min(gap, _settings.CheckInterval) : 0;
  if (*watch.StableDuration + 0.0001f < _settings.StableTime || !_simulation.CanUpdateTrafficRoute(token))
    return false;
  if (!motor->PrepareRecovery(distance, motion)) {
    watch.StableDuration.reset();
    return false;
  }

  bool applied =
      _simulation.RequestMode(VehicleSimulationMode::Traffic, VehicleModeRequestReason::Recovery, token) &&
      _simulation.ApplyPendingMode();
  // The motor was already prepared, so a refused switch must undo that.
  if (!applied) motor->Deactivate();
  Reset();
  return applied && _simulation.Mode() == VehicleSimulationMode::Traffic;
}

}  // namespace vehicles
