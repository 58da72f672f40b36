/*
 * Drives the robot while it has an input and its engine is on. Each frame it probes the ground,
 * reads the buttons, updates the parts that each give a velocity, and moves the capsule by their
 * sum. The distance really covered becomes the velocity that the next probe, the state and the
 * animation go by. With the engine off, the rigid body takes over. Damage weakens the robot, and
 * at no health turns the engine off.
 */
#include "game/vehicles/features/warrobot/war_robot_controller.h"

#include <utility>

#include "engine/anim/motion_player.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/rigid_body.h"
#include "game/scene/damage/i_damage.h"
#include "game/vehicles/features/input/i_vehicle_input.h"
#include "game/vehicles/features/warrobot/war_robot_data.h"

namespace vehicles::warrobot {

using engine::Quat;
using engine::Vec3;
using Self = WarRobotController;

// The parts share this one collisions by reference, so a single probe a frame holds for all of
// them.
WarRobotController::WarRobotController(const WarRobotData& data, const RobotBindings& bindings)
    : collisions(data.collisions, bindings.characterController, bindings.directionTarget),
      defaultMovement(data.movement, collisions, bindings.tower, bindings.legs),
      gravity(data.gravityForce, collisions),
      jumping(data.jumping, collisions, gravity),
      slopeSliding(collisions),
      _data(data),
      _parts(bindings) {
  collisions.OnLand.Add(this, &Self::OnLand);
}

const VehicleCameraData* WarRobotController::GetCameraSettings() const { return _data.cameraSettings; }

const std::vector<engine::Ref<engine::Node>>& WarRobotController::GetCameraViewsPositions() const {
  static const std::vector<engine::Ref<engine::Node>> none;
  return none;
}

void WarRobotController::OnCreated() {
  _damage = GetNode().Require<scene::IDamage>();
  _damage->OnDamaged.Add(this, &Self::OnHealthUpdated);
  _damage->OnReset.Add(this, &Self::OnHealthUpdated);
  // Sets power and mechanics from the health it begins with, before any event has come.
  OnHealthUpdated();
}

// Out of its pool it stands straight.
void WarRobotController::OnEnabled() {
  _parts.legs.SetLocalRotation({});
  // Called directly, as SetEngineState would do nothing for a state that hasn't changed.
  ApplyEngineState();
}

// --- the engine ---

void WarRobotController::SetInput(IVehicleInput* input) {
  // The same input given twice must not be added twice, and a driver who has left must no longer
  // reset the robot.
  if (_input != input) {
    if (_input) _input->ResetVehicle.Remove(this, &Self::ResetCar);
    if (input) input->ResetVehicle.Add(this, &Self::ResetCar);
  }
  _input = input;
  // This needs _damage, so OnCreated has to come first. A dead robot takes the input but stays
  // off.
  SetEngineState(input && !_damage->IsDead());
}

void WarRobotController::SetEngineState(bool active) {
  if (std::exchange(_engineState, active) == active) return;
  ApplyEngineState();
  active ? onEngineActivated() : onEngineDeactivated();
}

void WarRobotController::ApplyEngineState() {
  engine::RigidBody& body = _parts.rb;
  // Either the capsule moves the robot or physics does. With the engine on, the body is kinematic
  // and free of gravity; with it off, it falls and can be pushed.
  body.SetKinematic(_engineState);
  body.SetUsesGravity(!_engineState);
  body.SetInterpolated(!_engineState);
  // Its capsule is always upright, however it has been lying.
  if (_engineState) StandUpright();
  _parts.characterController.SetEnabled(_engineState);
  _parts.animatorController.SetEnabled(_engineState);

  // A jump or a fall that the last driver left it in is over.
  _velocity = _playerVelocity = {};
  _stopMovementCooldown = 0;
  collisions.Reset();
  defaultMovement.Reset();
  slopeSliding.Reset();
  OnLand();
}

void WarRobotController::OnHealthUpdated() {
  // With health at half of MinSensitiveDamage the strength is 0.5; from MinSensitiveDamage upwards
  // it is full.
  float strength = engine::Clamp01(_damage->GetHealthPercent() / MinSensitiveDamage);
  defaultMovement.power = std::max(strength, MinPower01);
  defaultMovement.mechanicEnabled = jumping.mechanicEnabled = strength > 0;
  // Health that comes back frees the mechanics again, but the engine waits for the next SetInput.
  if (strength == 0) SetEngineState(false);
}

// --- a frame ---

void WarRobotController::OnUpdate() {
  float seconds = engine::TheClock().DeltaTime();
  // Move divides by the seconds, so a frame without time must end here.
  if (!_input || !_engineState || seconds <= 0) return;
  // It comes before the buttons: a landing found here has already given back the jumps when a new
  // press is read.
  collisions.Update(seconds, _playerVelocity.y);
  ReadButtons();
  defaultMovement.Update(seconds, *_input);
  gravity.Update(seconds);
  slopeSliding.Update(seconds);
  Animate();
  // Only the movement waits. The tower, the buttons and the animation go on.
  if (_stopMovementCooldown > 0) {
    _stopMovementCooldown -= seconds;
  } else {
    Move(seconds);
  }
}

void WarRobotController::ReadButtons() {
  defaultMovement.canRun = !_input->GetSecondaryFire();
  bool wasHeld = std::exchange(_isJumpHeld, _input->GetBraking());
  // Only a fresh press jumps. One made during a stop is used up, and the button must be let go
  // before it works again.
  if (_isJumpHeld && !wasHeld && _stopMovementCooldown <= 0) jumping.Jump();
}

void WarRobotController::Animate() {
  engine::MotionPlayer& motions = _parts.animatorController;
  // This is how far the stick is pushed, from 0 to 1, and not metres a second.
  motions.SetFloat(animation::kSpeed, defaultMovement.Movement().Length());
  motions.SetFloat(animation::kPower, defaultMovement.power);
  motions.SetBool(animation::kRunning, defaultMovement.IsRunning());
  motions.SetBool(animation::kShootSecondary, _input->GetSecondaryFire());
}

void WarRobotController::Move(float seconds) {
  _velocity = defaultMovement.Velocity() + gravity.Velocity() + jumping.Velocity() + slopeSliding.Velocity();
  Vec3 before = GetNode().Position();
  _parts.characterController.Move(_velocity * seconds);
  // Measured from the way it has gone, not from what was asked: against a wall it may ask for 3.5
  // m/s and get 0.
  _playerVelocity = (GetNode().Position() - before) / seconds;
}

void WarRobotController::OnLand() {
  defaultMovement.ResetLastMoveVector();
  gravity.ResetGravity();
  jumping.ResetJumping();
}

// Steepness comes first, since the slope is also known a little above the ground. A robot held by
// a wall is idle, even with the stick pushed.
PlayerState WarRobotController::State() const {
  constexpr float kLeastSpeed = 0.5f;  // m/s
  if (collisions.IsTooSteep()) return PlayerState::slopeSliding;
  if (!collisions.isGrounded) return PlayerState::inAir;
  if (_playerVelocity.Flat().Length() <= kLeastSpeed) return PlayerState::idle;
  return defaultMovement.IsRunning() ? PlayerState::running : PlayerState::walking;
}

// --- weapons ---

void WarRobotController::OnPrimaryFire() {
  _parts.animatorController.Play(animation::kShootPrimary, {.layer = animation::kActionLayer});
}

void WarRobotController::OnAeoFire() {
  _parts.animatorController.Play(animation::kShootAoe, {.layer = animation::kActionLayer});
  StopMovement(kStompTime);
}

void WarRobotController::StopMovement(float seconds) {
  _stopMovementCooldown = seconds;
  // Move doesn't run during the stop and so can't renew this. At 0 the state on level ground is
  // idle, and the legs stand.
  _playerVelocity = {};
}

// --- standing up ---

void WarRobotController::ResetCar() {
  if (!_damage->IsDead()) StartCoroutine(ResetRoutine());
}

engine::Routine WarRobotController::ResetRoutine() {
  co_yield engine::Wait::Step();
  StandUpright();
  GetNode().SetPosition(GetNode().Position() + Vec3::Up());
}

// One that lies on its side needs the room of its legs.
void WarRobotController::StandUpright() {
  engine::Node& node = GetNode();
  // Upright or upside down it needs no lift, on its side the whole of it. With a rootHeight of 3
  // and a radius of 1 that is 2.5 m, and 1.25 m at a tilt of 60 degrees.
  float lift = (1 - std::fabs(node.Up().y)) * (_data.rootHeight - _data.radius / 2);
  // Of its turn only the heading is kept.
  node.SetPose(node.Position() + Vec3::Up() * lift, Quat::Yaw(node.Rotation().Euler().y));
}

}  // namespace vehicles::warrobot
