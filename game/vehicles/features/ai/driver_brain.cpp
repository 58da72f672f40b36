/*
 * Seats the driver, keeps his references to the vehicle and runs his frame. EnterVehicle fills the
 * references and OnExitVehicle clears them, so UpdateFrame does nothing without a vehicle. It
 * refreshes CurrentPosition before Update, which relies on it.
 */
#include "game/vehicles/features/ai/driver_brain.h"

#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/vehicles/features/driving/driver_settings.h"

namespace vehicles {

using engine::Vec3;

bool DriverBrain::EnterVehicle(IEnterableVehicle* enterable) {
  engine::Node* object = enterable ? enterable->GetVehicleGo() : nullptr;
  IVehicle* vehicle = object ? object->GetComponent<IVehicle>() : nullptr;
  // The references are stored only once the seat is taken, so a refusal leaves the old state
  // untouched.
  if (!vehicle || !enterable->Enter(this)) return false;
  _enterableVehicle = enterable;
  Vehicle = vehicle;
  VehicleTransform = vehicle->GetTransform();
  VehicleRigidbody = vehicle->GetRigidBody();
  return true;
}

void DriverBrain::ExitVehicle() {
  if (_enterableVehicle) _enterableVehicle->Exit();
}

void DriverBrain::OnExitVehicle() {
  // A listener of LeftCar may drop the last shared_ptr; this one keeps him until the method
  // returns.
  auto alive = weak_from_this().lock();
  _enterableVehicle.Clear();
  Vehicle.Clear();
  VehicleTransform.Clear();
  VehicleRigidbody.Clear();
  _isMoving = false;
  LeftCar(*this);
}

void DriverBrain::SetWaypoints(TrafficPath positions, bool looped, bool brakeOnReach) {
  Waypointer.SetWaypoints(std::move(positions), looped);
  // Copied here, so changed settings have no effect on the switching distance until the next path
  // is set.
  if (Settings) Waypointer.SetSwitchingDistance(Settings->waypointSwitchDistance);
  BrakeOnReach = brakeOnReach;
  _isMoving = Waypointer.HasWaypoints();
}

void DriverBrain::SetWaypoints(std::vector<Vec3> positions, bool looped, bool brakeOnReach) {
  SetWaypoints(std::make_shared<const std::vector<Vec3>>(std::move(positions)), looped, brakeOnReach);
}

void DriverBrain::UpdateFrame(float deltaTime) {
  if (!VehicleTransform) return;
  auto alive = weak_from_this().lock();
  CurrentPosition = VehicleTransform->Position();
  Update(deltaTime);
}

void DriverBrain::ActivateSiren() {
  if (HasVehicle()) Input.OnActivateSiren();
}

void DriverBrain::DeactivateSiren() {
  if (HasVehicle()) Input.OnDeactivateSiren();
}

void DriverBrain::CheckOverturnState(float deltaTime) {
  // Below 0 he is tilted by more than 90 degrees. One frame the right way up starts the count
  // afresh.
  _overturnTimer = VehicleTransform->Up().y < 0 ? _overturnTimer + deltaTime : 0;
  if (_overturnTimer < Settings->overturnMaxTime) return;
  _overturnTimer = 0;
  Input.OnResetVehicle();
}

float DriverBrain::SteeringTowards(Vec3 target) const {
  Vec3 seen = VehicleTransform->ToLocal(target);
  // Within a centimetre there is no useful direction, and the division below could be by zero.
  if (seen.SqrLength() <= 1e-4f) return 0;
  // A point 3 m to the right and 4 m ahead gives 3 / 5 = 0.6 before the sensitivity.
  return engine::Clamp(seen.x / seen.Length() * Settings->steeringSensitivity, -1.0f, 1.0f);
}

}  // namespace vehicles
