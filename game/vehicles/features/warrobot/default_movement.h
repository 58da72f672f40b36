#pragma once
// Turns the robot's tower with the driver's look, and walks its legs where his stick points, as the tower sees it.

#include "engine/base/event.h"
#include "engine/math/vec.h"

namespace engine {
class Archive;
class Node;
}  // namespace engine

namespace vehicles {
class IVehicleInput;
}

namespace vehicles::warrobot {

class Collisions;

struct MovementSettings {
  float walkSpeed = 3.5f, runSpeed = 6, strafeSpeed = 4;  // m/s; the last in the air
  float legsRotationSpeed = 8, towerRotationSpeed = 10;   // share of the way a second
  float towerRotationControl = 1;                         // degrees for each unit of the look's input
  float strafeControl = 1;                                // how much the stick bends a jump
  bool forceWalkSpeed = false;
  void Fields(engine::Archive& a);
};

class DefaultMovement {
 public:
  static constexpr float RunningMagnitude = 0.8f, RunningPower = 0.5f;  // the least of stick and power

  DefaultMovement(const MovementSettings& settings, const Collisions& collisions, engine::Node& tower,
                  engine::Node& legs)
      : _settings(settings), _collisions(collisions), _tower(tower), _legs(legs) {}

  engine::Event<> onRotateStart, onRotateStop;  // of the tower
  engine::Event<> onRunStart, onRunStop;

  bool mechanicEnabled = true, canRun = true;
  float power = 1;  // times its speed

  void Update(float seconds, const IVehicleInput& input);
  void Reset();  // it stands, and looks where its tower does
  void ResetLastMoveVector() { _lastMoveDir = {}; }

  engine::Vec3 Velocity() const { return _moveVector * power; }
  engine::Vec2 Movement() const { return _movement; }  // the stick, at most 1 long
  bool IsRunning() const { return _running; }

 private:
  void TurnTower(float seconds, float look);
  void Walk(float seconds, engine::Vec2 stick);
  float ChooseSpeed() const;
  void Strafe();
  void SetRotating(bool rotating);
  void SetRunning(bool running);

  const MovementSettings& _settings;
  const Collisions& _collisions;
  engine::Node &_tower, &_legs;
  engine::Vec2 _movement;
  engine::Vec3 _moveDir, _lastMoveDir;  // in the world: of the stick, and of a jump
  engine::Vec3 _moveVector, _strafeMoveVector;
  float _speed = 0;     // m/s, for the next frame
  float _towerYaw = 0;  // degrees, where it is to look
  bool _rotating = false, _running = false;
};

}  // namespace vehicles::warrobot
