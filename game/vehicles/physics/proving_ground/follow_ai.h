#pragma once

#include "engine/physics/physics.h"
#include "engine/scene/component.h"
#include "game/vehicles/physics/dynamics/step_order.h"

namespace vehicles {

class VehicleAssist;
class VehicleParent;

// One point of a lap.
class VehicleWaypoint : public engine::Component {
 public:
  engine::Ref<VehicleWaypoint> nextPoint;
  float radius = 10;  // m within which it counts as reached
  float speed = 1;    // of the throttle on the way to it
};

// Chases another vehicle, or laps a chain of waypoints; beside the VehicleParent.
class FollowAI : public engine::Component {
 public:
  engine::Ref<engine::Node> target;
  float followDistance = 0;   // m at which it stops
  float speed = 1;            // throttle
  float targetVelocity = -1;  // m/s; -1: as fast as it goes
  engine::LayerMask viewBlockMask = 0;
  float stopTimeReverse = 1;     // s that it stands before it backs up
  float reverseAttemptTime = 1;  // s
  int resetReverseCount = 1;     // after more attempts it is set down at its goal; below 0: never
  float rollResetTime = 3;       // s on its roof; below 0: for ever

  void OnStarted() override;
  void OnFixedUpdate() override;
  int UpdateOrder() const override { return kStepDriver; }

 private:
  void TakeTarget();
  void Aim();
  void PassWaypoint();
  void GetUnstuck(float step);
  void Drive();
  float Braking(float lookDot, float distance) const;

  VehicleParent* _vp = nullptr;
  const VehicleAssist* _va = nullptr;
  engine::Ref<engine::Node> _targetPrev;
  engine::Ref<engine::RigidBody> _targetBody;
  engine::Ref<VehicleWaypoint> _targetWaypoint;
  engine::Vec3 _targetPoint;
  bool _close = false;
  float _initialSpeed = 1, _prevSpeed = 1;
  float _brakeTime = 0, _stoppedTime = 0, _reverseTime = 0, _rolledOverTime = 0;
  int _reverseAttempts = 0;
};

}  // namespace vehicles
