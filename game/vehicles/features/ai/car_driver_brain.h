#pragma once
// Drivers of whatever rolls or floats. They slow down for bends and for the end of the path, swerve round what is in
// the way, back out when they are stuck and have the vehicle reset when nothing helps. Speeds in km/h.

#include "game/vehicles/features/ai/driver_brain.h"

namespace engine {
class Collider;
}

namespace vehicles {

class GroundVehicleDriverBrain : public DriverBrain {
 public:
  using DriverBrain::DriverBrain;
  bool HasObstacleManeuver() const { return _obstacleAhead || _reverseTimer > 0; }

 protected:
  void Update(float deltaTime) override { FollowPath(deltaTime); }
  virtual float GetDesiredSpeed(float /*maxSpeed*/, float desiredSpeed) { return desiredSpeed; }
  virtual engine::Vec3 GetTargetPosition() { return Waypointer.CurrentWaypoint(); }
  virtual bool ShouldAvoidObstacle(engine::Collider& /*obstacle*/) { return true; }
  virtual float GetStuckSpeed(float /*deltaTime*/) { return Vehicle->GetSpeed(); }
  virtual void Honk() { Input.OnActivateHorn(); }

  void FollowPath(float deltaTime);
  void Stop();
  // What the way ahead allows. The angular velocity is the vehicle's, in rad/s.
  float GetPathSpeed(engine::Vec3 direction, engine::Vec3 angularVelocity);
  bool IsBlockedBehind(uint32_t layers) const;  // too near to back out
  // Only looks, while somebody else moves the vehicle. True when there is something to swerve round.
  bool ObserveTrafficObstacles(float deltaTime);

 private:
  struct Obstacle {
    float proximity = 0;  // 0 at the edge of the search, 1 at the vehicle
    float side = 0;       // to the right, -1 to 1
    float score = -1;
  };
  // No two drivers are alike, and none stays the same for long.
  struct Temperament {
    float nextChangeTime = 0;
    float maxSpeedPercent = 1, accelPercent = 1, brakePercent = 1;
  };

  void DrawTemperament();
  void CheckArrival(float signedSpeed, bool targetAhead);
  void CheckObstaclesState(float deltaTime);
  Obstacle FindObstacle();
  void CheckStuckState(float deltaTime);

  float _acceleration = 0, _steering = 0;  // as they are worked out in this frame
  bool _braking = false;
  Temperament _temperament;
  float _obstacleCheckTimer = 0, _dodgeTimer = 0, _dodgeSteering = 0;
  bool _obstacleAhead = false;
  float _stuckTimer = 0, _reverseTimer = 0, _reverseSteering = 1;
  int _reverseAttempts = 0;
};

// Brakes when it has nowhere to go.
class CarDriverBrain : public GroundVehicleDriverBrain {
 public:
  using GroundVehicleDriverBrain::GroundVehicleDriverBrain;

 protected:
  void Update(float deltaTime) override { IsMoving() ? FollowPath(deltaTime) : Stop(); }
};

}  // namespace vehicles
