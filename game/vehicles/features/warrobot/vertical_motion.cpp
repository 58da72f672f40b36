/*
 * Keeps the velocities of gravity, jumps and sliding. They depend on the latest probe of the
 * ground, and those of gravity and jumps last until they are reset from outside.
 */
#include "game/vehicles/features/warrobot/vertical_motion.h"

#include "engine/data/archive.h"
#include "game/vehicles/features/warrobot/collisions.h"

namespace vehicles::warrobot {

using engine::Vec3;

void Gravity::Update(float seconds) {
  if (!_collisions.isGrounded) _gravityVector += Vec3::Up() * (_gravityForce * seconds);
}

Vec3 Gravity::Velocity() const { return _collisions.isGrounded ? Vec3() : _gravityVector; }

void JumpSettings::Fields(engine::Archive& a) {
  a("jumpVelocity", jumpVelocity)("airJumps", airJumps)("coyoteTime", coyoteTime);
}

void Jumping::Jump() {
  if (!mechanicEnabled || !_collisions.HasHeadroom()) return;
  // _jumped keeps the time of grace for a robot that has walked off an edge. After a jump only the
  // air jumps are left.
  if (_collisions.isGrounded || (!_jumped && _collisions.FallingTime() <= _settings.coyoteTime)) {
    _jumped = true;
  } else if (_airJumps > 0) {
    --_airJumps;
    // Without this the speed of the fall would eat up the new jump.
    _gravity.ResetGravity();
  } else {
    return;
  }
  _jumpVector = Vec3::Up() * _settings.jumpVelocity;
  OnJump();
}

void Jumping::ResetJumping() {
  _jumped = false;
  _jumpVector = {};
  _airJumps = _settings.airJumps;
}

void SlopeSliding::Update(float seconds) {
  constexpr float kSpeed = 20;  // m/s down a wall
  constexpr float kGain = 2;    // share of that a second
  if (!_collisions.IsTooSteep()) return Reset();
  // It points down the slope, as long as the sine of its angle: at 45 degrees about 0.71, which
  // aims at 14 m/s.
  Vec3 normal = _collisions.slopeNormal, downhill = Vec3::Cross(Vec3::Cross(Vec3::Up(), normal), normal);
  _slopeMoveVector = Vec3::Lerp(_slopeMoveVector, downhill * kSpeed, kGain * seconds);
}

}  // namespace vehicles::warrobot
