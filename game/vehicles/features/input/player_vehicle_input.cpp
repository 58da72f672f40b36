/*
 * Gives a vehicle the player's controls out of the shared state of the input hub. Held values are
 * read straight from the hub at each call, with no copy kept here. Commands are events: enabling
 * hooks a forwarder onto each hub event that raises this object's own one, and disabling unhooks
 * them all. Disabling does not touch the getters, which go on answering with the hub's values.
 */
#include "game/vehicles/features/input/player_vehicle_input.h"

#include "game/vehicles/features/input/vehicle_input_system.h"

namespace vehicles {

using Hub = VehicleInputSystem;

float PlayerVehicleInput::GetSteering() const { return Hub::Horizontal; }
float PlayerVehicleInput::GetAcceleration() const { return Hub::Vertical; }
float PlayerVehicleInput::GetSteeringSecondary() const { return Hub::HorizontalSecondary; }
float PlayerVehicleInput::GetAccelerationSecondary() const { return Hub::VerticalSecondary; }
float PlayerVehicleInput::GetAccelerationAir() const { return Hub::VerticalAir; }
float PlayerVehicleInput::GetSteeringAir() const { return Hub::HorizontalAir; }
bool PlayerVehicleInput::GetBraking() const { return Hub::Braking; }
bool PlayerVehicleInput::GetShifting() const { return Hub::Shifting; }
bool PlayerVehicleInput::GetSpeedShiftUp() const { return Hub::SpeedUp; }
bool PlayerVehicleInput::GetSpeedShiftDown() const { return Hub::SpeedDown; }
bool PlayerVehicleInput::GetSecondaryFire() const { return Hub::SecondaryFire; }
engine::Vec2 PlayerVehicleInput::GetMovement() const { return {Hub::Horizontal, Hub::Vertical}; }
float PlayerVehicleInput::GetCameraDeltaY() const { return Hub::CameraDeltaY; }

// Both events are captured by reference, so they must outlive the forwarder.
template <class... Args>
void PlayerVehicleInput::Forward(engine::Event<Args...>& from, engine::Event<Args...>& to) {
  int forwarder = from.Add(this, [&to](Args... args) { to(args...); });
  // The number from Add is kept in a closure, which lets events with different arguments share one
  // list.
  _removeForwarders.push_back([&from, forwarder] { from.Remove(forwarder); });
}

void PlayerVehicleInput::OnEnabled() {
  Forward(Hub::OnResetVehicle, ResetVehicle);
  Forward(Hub::OnActivateHorn, ActivateHorn);
  Forward(Hub::OnExitVehicle, ExitVehicle);
  Forward(Hub::OnActivateSiren, ActivateSiren);
  Forward(Hub::OnDeactivateSiren, DeactivateSiren);
  Forward(Hub::OnToggleSiren, ToggleSiren);
  Forward(Hub::OnToggleVehicleMusic, ToggleMusic);
  Forward(Hub::OnPrimaryFire, FirePrimary);
  Forward(Hub::OnExtraSecondaryFire, FireExtraSecondary);
  Forward(Hub::OnEjectionExitVehicle, EjectionExitVehicle);
}

void PlayerVehicleInput::OnDisabled() {
  for (auto& remove : _removeForwarders) remove();
  // Without this, the next disabling would also run the removals of earlier rounds.
  _removeForwarders.clear();
}

}  // namespace vehicles
