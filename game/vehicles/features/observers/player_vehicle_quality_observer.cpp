/*
 * Raises the solver iterations of the vehicle the player drives and stops its optimization, then
 * undoes both when he walks. The driving event stores the current vehicle and the walking event
 * works on that stored one, so what was raised is what gets lowered, whatever the player handler
 * reports by then.
 */
#include "game/vehicles/features/observers/player_vehicle_quality_observer.h"

#include "engine/physics/rigid_body.h"
#include "game/player/player_handler.h"
#include "game/state/modes/player_machine.h"
#include "game/vehicles/physics/i_vehicle.h"
#include "game/vehicles/physics/simulation/vehicle_simulation_controller.h"

namespace vehicles {
namespace {

constexpr int kWorldsIterations = 0;

// A simulation controller looks after its body itself.
void SetIterations(IEnterableVehicle& enterable, int iterations) {
  IVehicle* vehicle = enterable.GetVehicle();
  // GetVehicle may give null; then there is no controller to ask, and the body is set here.
  if (vehicle && vehicle->GetController<VehicleSimulationController>()) return;
  if (auto* body = enterable.GetVehicleGo()->GetComponent<engine::RigidBody>()) {
    body->SetSolverIterations(iterations);
  }
}

}  // namespace

void PlayerVehicleQualityObserver::AddListeners() {
  _playerMachine.ExplorationState.OnDrivingEvent.Add(this, &PlayerVehicleQualityObserver::OnDriving);
  _playerMachine.ExplorationState.OnWalkingEvent.Add(this, &PlayerVehicleQualityObserver::OnWalking);
}

void PlayerVehicleQualityObserver::RemoveListeners() {
  _playerMachine.ExplorationState.OnDrivingEvent.Remove(this, &PlayerVehicleQualityObserver::OnDriving);
  _playerMachine.ExplorationState.OnWalkingEvent.Remove(this, &PlayerVehicleQualityObserver::OnWalking);
}

void PlayerVehicleQualityObserver::OnDriving() {
  _vehicle = _playerHandler.GetCurrentVehicle();
  if (!_vehicle) return;
  _vehicle->DeactivateOptimization();
  SetIterations(*_vehicle, Iterations);
}

void PlayerVehicleQualityObserver::OnWalking() {
  // Empty when no ride began with a vehicle: there is nothing to give back.
  if (!_vehicle) return;
  _vehicle->ActivateOptimization();
  SetIterations(*_vehicle, kWorldsIterations);
  // Makes a second walking event without a ride between do nothing.
  _vehicle.Clear();
}

}  // namespace vehicles
