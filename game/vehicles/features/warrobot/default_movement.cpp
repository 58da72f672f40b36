/*
 * Turns the look into a yaw for the tower and the stick into a velocity for the robot. Update
 * turns the tower first, because Walk takes its directions from it. Walk uses the speed and the
 * air vector that the previous call left, and ChooseSpeed and Strafe then renew them for the next
 * one. On the ground the robot follows the slope, in the air the heading kept by Strafe.
 */
#include "game/vehicles/features/warrobot/default_movement.h"

#include <utility>

#include "engine/data/archive.h"
#include "engine/scene/node.h"
#include "game/vehicles/features/input/i_vehicle_input.h"
#include "game/vehicles/features/warrobot/collisions.h"

namespace vehicles::warrobot {

using engine::Quat;
using engine::Vec2;
using engine::Vec3;

namespace {
constexpr float kLeastLook = 0.1f, kTurnedEnough = 5;  // degrees
constexpr float kLeastSpeed = 0.01f;                   // m/s at which the legs turn
}  // namespace

void MovementSettings::Fields(engine::Archive& a) {
  a("walkSpeed", walkSpeed)("runSpeed", runSpeed)("strafeSpeed", strafeSpeed);
  a("legsRotationSpeed", legsRotationSpeed)("towerRotationSpeed", towerRotationSpeed);
  a("towerRotationControl", towerRotationControl)("strafeControl", strafeControl);
  a("forceWalkSpeed", forceWalkSpeed);
}

void DefaultMovement::Update(float seconds, const IVehicleInput& input) {
  TurnTower(seconds, input.GetCameraDeltaY() * _settings.towerRotationControl);
  if (mechanicEnabled) {
    Walk(seconds, input.GetMovement());
  } else {
    _moveVector = _strafeMoveVector = {};
  }
  _speed = ChooseSpeed();
  Strafe();
}

void DefaultMovement::Reset() {
  _movement = {};
  _moveDir = _lastMoveDir = _moveVector = _strafeMoveVector = {};
  _speed = _settings.walkSpeed;
  // The wanted yaw is taken from where the tower stands, so a reset doesn't make it swing.
  _towerYaw = _tower.Rotation().Euler().y;
  SetRotating(false);
  SetRunning(false);
}

void DefaultMovement::TurnTower(float seconds, float look) {
  bool isLooking = std::fabs(look) > kLeastLook;
  if (isLooking) _towerYaw = engine::Repeat(_towerYaw - look, 360);
  Quat wanted = Quat::Yaw(_towerYaw), legs = _legs.Rotation();
  // At 0.02 s and a speed of 10 it covers a fifth of what is left. The clamp keeps a long frame
  // from turning past the goal.
  float share = engine::Clamp01(seconds * _settings.towerRotationSpeed);
  _tower.SetRotation(Quat::Slerp(_tower.Rotation(), wanted, share));
  _legs.SetRotation(legs);  // they hang from it, and stay as they stand
  // Only a look starts the turning, but it lasts until the tower has come within 5 degrees, so the
  // events don't flicker between two moves of the look.
  SetRotating(isLooking || (_rotating && Quat::Angle(_tower.Rotation(), wanted) > kTurnedEnough));
}

void DefaultMovement::Walk(float seconds, Vec2 stick) {
  _movement = stick.SqrLength() > 1 ? stick.Normalized() : stick;
  _moveDir = _tower.Right() * _movement.x + _tower.Forward() * _movement.y;
  Vec3 ground = _collisions.IsTooSteep() ? Vec3::Up() : _collisions.slopeNormal;
  // Normalizing drops the length of the stick: on the ground a light push also gives the full
  // _speed. The length counts only in ChooseSpeed.
  _moveVector = _collisions.isGrounded ? Vec3::ProjectOnPlane(_moveDir, ground).Normalized() * _speed
                                       : _strafeMoveVector;
  // The exact comparison works because ChooseSpeed hands out the setting itself.
  SetRunning(_speed == _settings.runSpeed);
  if (_moveVector.Flat().Length() <= kLeastSpeed) return;
  float share = engine::Clamp01(seconds * _settings.legsRotationSpeed);
  _legs.SetRotation(Quat::Slerp(_legs.Rotation(), Quat::LookRotation(_moveVector.Flat()), share));
}

float DefaultMovement::ChooseSpeed() const {
  // This comes before the test for the air, so without the stick the walking speed also holds
  // there.
  if (_movement.SqrLength() < 1e-10f) return _settings.walkSpeed;
  if (!_collisions.isGrounded) return _settings.strafeSpeed;
  bool runs =
      canRun && !_settings.forceWalkSpeed && _movement.Length() >= RunningMagnitude && power >= RunningPower;
  return runs ? _settings.runSpeed : _settings.walkSpeed;
}

// In the air it keeps its heading, and the stick only bends that.
void DefaultMovement::Strafe() {
  if (_collisions.isGrounded) _lastMoveDir = _moveDir;
  _lastMoveDir = (_lastMoveDir + _moveDir * (_settings.strafeControl / 10)).Normalized();
  _strafeMoveVector = _lastMoveDir * _speed;
}

void DefaultMovement::SetRotating(bool rotating) {
  if (std::exchange(_rotating, rotating) != rotating) rotating ? onRotateStart() : onRotateStop();
}

void DefaultMovement::SetRunning(bool running) {
  if (std::exchange(_running, running) != running) running ? onRunStart() : onRunStop();
}

}  // namespace vehicles::warrobot
