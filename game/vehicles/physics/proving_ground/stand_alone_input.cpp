/*
 * Feeds the VehicleParent on the same node from key bindings or from the controls on the screen,
 * and puts a vehicle back upright or at its start. Gear presses are read once a frame, held values
 * and axes in the fixed step. The resets repair first and then start a coroutine, which waits one
 * step before it moves the body.
 */
#include "game/vehicles/physics/proving_ground/stand_alone_input.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/node.h"
#include "game/vehicles/physics/dynamics/damage/vehicle_damage.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"

namespace vehicles {

using engine::Node;
using engine::TheInput;
using engine::Vec3;

namespace {

// Both velocities are cleared with the move, or the vehicle would carry its old fall or spin into
// the new pose.
void PutAtRest(Node& vehicle, Vec3 position, const engine::Quat& rotation) {
  vehicle.SetPose(position, rotation);
  auto& body = vehicle.Require<engine::RigidBody>();
  body.SetVelocity({});
  body.SetAngularVelocity({});
}

}  // namespace

engine::Routine SetUpright(engine::Ref<Node> vehicle) {
  co_yield engine::Wait::Step();
  // Position and heading are read after the wait. Of the rotation the yaw alone is kept, which
  // takes out pitch and roll.
  PutAtRest(*vehicle, vehicle->Position() + Vec3::Up(), engine::Quat::Yaw(vehicle->Rotation().Euler().y));
}

engine::Routine SetDown(engine::Ref<Node> vehicle, Vec3 position, Vec3 forward) {
  co_yield engine::Wait::Step();
  PutAtRest(*vehicle, position, engine::Quat::LookRotation(forward, GlobalControl::worldUpDir));
}

void BasicInput::OnUpdate() {
  auto& vp = GetNode().Require<VehicleParent>();
  if (!upshiftButton.empty() && TheInput().WentDown(upshiftButton)) vp.PressUpshift();
  if (!downshiftButton.empty() && TheInput().WentDown(downshiftButton)) vp.PressDownshift();
}

void BasicInput::OnFixedUpdate() {
  auto& vp = GetNode().Require<VehicleParent>();
  const engine::Input& input = TheInput();
  auto read = [&](const std::string& axis, void (VehicleParent::*set)(float)) {
    if (!axis.empty()) (vp.*set)(input.Axis(axis));
  };
  auto hold = [&](const std::string& action, void (VehicleParent::*set)(float)) {
    if (!action.empty()) (vp.*set)(input.IsDown(action) ? 1 : 0);
  };
  read(accelAxis, &VehicleParent::SetAccel);
  read(brakeAxis, &VehicleParent::SetBrake);
  // One axis may serve both pedals: its negative half then replaces the raw brake value set just
  // above. With accelInput at -0.6 the brake is 0.6, at 0.4 it is 0.
  if (!brakeAxis.empty() && brakeAxis == accelAxis) vp.SetBrake(std::max(-vp.accelInput, 0.0f));
  read(steerAxis, &VehicleParent::SetSteer);
  read(pitchAxis, &VehicleParent::SetPitch);
  read(yawAxis, &VehicleParent::SetYaw);
  read(rollAxis, &VehicleParent::SetRoll);
  hold(ebrakeAxis, &VehicleParent::SetEbrake);
  hold(upshiftButton, &VehicleParent::SetUpshift);
  hold(downshiftButton, &VehicleParent::SetDownshift);
  if (!boostButton.empty()) vp.SetBoost(input.IsDown(boostButton));
}

void MobileInputGet::OnFixedUpdate() {
  if (!_setter) return;
  // Stores whether anything is touched now and gets the answer of the step before. So the step
  // after a release still passes the zeros on, and the vehicle does not keep the last pedal
  // values.
  bool wasTouched = std::exchange(_wasTouched, !_setter->IsIdle());
  const bool tilts = useAccelerometer && _setter->tilt.IsPresent();
  const bool isTouched = _wasTouched || wasTouched;
  // Forgetting the last sample makes the next tilt take a new rest angle and start without a jump
  // in delta.
  if (!tilts) _accelerationPrev.reset();
  if (!isTouched && !tilts) return;
  auto& vp = GetNode().Require<VehicleParent>();
  // With tilt alone the pedals are not written, so they stay with the keys.
  if (isTouched) {
    vp.SetAccel(_setter->accel);
    vp.SetBrake(_setter->brake);
    vp.SetEbrake(_setter->ebrake);
    vp.SetBoost(_setter->boost);
  }
  tilts ? SteerByTilt(vp) : SteerByButtons(vp);
}

// Like a wheel on the ground; in the air the car also noses down as the device is tipped away.
void MobileInputGet::SteerByTilt(VehicleParent& vp) {
  const Vec3 acceleration = _setter->tilt.Acceleration();
  if (!_accelerationPrev) _restZ = acceleration.z;
  const Vec3 delta = acceleration - std::exchange(_accelerationPrev, acceleration).value_or(acceleration);
  // Steers ahead of the turn: if x goes from 0.20 to 0.22 with the default factors, the result is
  // 0.22 + 10 * 0.02 = 0.42.
  vp.SetSteer(steerFactor * (acceleration.x + deltaFactor * delta.x));
  vp.SetYaw(acceleration.x * flipFactor);
  vp.SetPitch((_restZ - acceleration.z) * flipFactor);
}

void MobileInputGet::SteerByButtons(VehicleParent& vp) const {
  vp.SetSteer(_setter->steer * steerFactor);
  vp.SetYaw(_setter->steer * flipFactor);
  vp.SetPitch((_setter->accel - _setter->brake) * flipFactor);
}

void VehicleDebug::OnUpdate() {
  if (TheInput().WentDown("Reset Rotation")) ResetRotation();
  if (TheInput().WentDown("Reset Position") || GetNode().Position().y < fallLimit) ResetPosition();
}

void VehicleDebug::Repair() {
  if (auto* damage = GetNode().GetComponent<VehicleDamage>()) damage->Repair();
}

void VehicleDebug::ResetRotation() {
  Repair();
  StartCoroutine(SetUpright(GetNode()));
}

void VehicleDebug::ResetPosition() {
  Repair();
  // Moved at once as well as after the step, so that the next frame does not find it below
  // fallLimit and start another reset.
  GetNode().SetPosition(spawnPos);
  StartCoroutine(SetDown(GetNode(), spawnPos, spawnRot));
}

}  // namespace vehicles
