#pragma once
// Drives a traffic car while it is a plain rolling body, after a knock or round an obstacle: nudges keep it upright
// and make it follow throttle and steering, and its wheels look as if they did the work.

#include "game/vehicles/physics/traffic/traffic_motor_parts.h"

namespace vehicles {

// What the driver does. Both axes go from -1 to 1.
struct TrafficControls {
  float acceleration = 0, steering = 0;
  bool braking = false;
};

class TrafficRecoveryDrive {
 public:
  TrafficRecoveryDrive(engine::RigidBody& body, const TrafficVehicleSettings& settings,
                       ITrafficRoadProbe& road, ITrafficVehiclePresentation& presentation,
                       const TrafficVehicleSize& size)
      : _body(body), _settings(settings), _road(road), _presentation(presentation), _size(size) {}

  bool IsDriving() const { return _support.Presenting; }
  void Stop();
  // Speeds in m/s. With a `maximumSpeed` of 0 it only creeps. With a `forwardTarget` that is not negative, any
  // throttle heads for that speed.
  void Step(const TrafficControls& controls, float deltaTime, float maximumSpeed, float forwardTarget);

 private:
  struct Support {
    float Timer = 0;  // until the ground is probed again
    bool Valid = false, Presenting = false;
    float Speed = 0, Acceleration = 0;  // as commanded
    float Yaw = 0;                      // radians that it lags behind its steering
    float SteerAngle = 0;               // degrees
    float TurnRate = 0;                 // rad/s
    TrafficGroundPose Ground;
  };

  bool CanDrive(const TrafficControls& controls, float deltaTime, float maximumSpeed,
                float forwardTarget) const;
  void StandUpright(float tilt);
  float TargetSpeed(const TrafficControls& controls, float maximumSpeed, float forwardTarget) const;
  void Push(const TrafficControls& controls, engine::Vec3 forward, float deltaTime, float maximumSpeed,
            float forwardTarget);
  float Steer(float steering, float speed, float turnRate, float deltaTime);

  engine::RigidBody& _body;
  const TrafficVehicleSettings& _settings;
  ITrafficRoadProbe& _road;
  ITrafficVehiclePresentation& _presentation;
  const TrafficVehicleSize _size;
  Support _support;
};

}  // namespace vehicles
