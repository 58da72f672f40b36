#pragma once
// What moves the robot up and down. Each has a velocity of its own, and the robot goes by their sum: a jump's stays
// as it is until the landing, while that of gravity grows against it.

#include "engine/base/event.h"
#include "engine/math/vec.h"

namespace engine {
class Archive;
}

namespace vehicles::warrobot {

class Collisions;

class Gravity {
 public:
  Gravity(float gravityForce, const Collisions& collisions)
      : _gravityForce(gravityForce), _collisions(collisions) {}

  void Update(float seconds);
  void ResetGravity() { _gravityVector = {}; }
  engine::Vec3 Velocity() const;

 private:
  const float _gravityForce;  // m/s², upwards
  const Collisions& _collisions;
  engine::Vec3 _gravityVector;
};

struct JumpSettings {
  float jumpVelocity = 10;  // m/s
  int airJumps = 1;
  float coyoteTime = 0.3f;  // seconds after it has walked off an edge in which it jumps as from the ground
  void Fields(engine::Archive& a);
};

class Jumping {
 public:
  Jumping(const JumpSettings& settings, const Collisions& collisions, Gravity& gravity)
      : _settings(settings), _collisions(collisions), _gravity(gravity) {}

  engine::Event<> OnJump;
  bool mechanicEnabled = true;

  void Jump();  // if it can
  void ResetJumping();
  engine::Vec3 Velocity() const { return _jumpVector; }

 private:
  const JumpSettings& _settings;
  const Collisions& _collisions;
  Gravity& _gravity;
  engine::Vec3 _jumpVector;
  int _airJumps = _settings.airJumps;  // that are left
  bool _jumped = false;
};

// Down what is too steep to stand on.
class SlopeSliding {
 public:
  explicit SlopeSliding(const Collisions& collisions) : _collisions(collisions) {}

  void Update(float seconds);
  void Reset() { _slopeMoveVector = {}; }
  engine::Vec3 Velocity() const { return _slopeMoveVector; }

 private:
  const Collisions& _collisions;
  engine::Vec3 _slopeMoveVector;
};

}  // namespace vehicles::warrobot
