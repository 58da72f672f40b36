#pragma once
// The senses and the looks of a traffic motor.

#include "game/vehicles/physics/simulation/vehicle_simulation.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_settings.h"

namespace vehicles {

struct TrafficGroundPose {
  engine::Vec3 Position, Normal;
  // The height of a body that rests here.
  float RestHeight(float rideHeight) const { return Position.y + rideHeight / std::max(Normal.y, 0.5f); }
};

// What others mean for a car. As it is made, nothing limits it.
struct TrafficObservation {
  float SpeedLimit = kUnlimited;       // m/s
  float ClearDistance = kUnlimited;    // m
  float TimeToCollision = kUnlimited;  // s
  int CandidateCount = 0;
  bool RequiresPhysics = false;  // a contact is about to happen
  bool Saturated = false;        // there are too many to watch
};

// The road, and what stands still on it.
class ITrafficRoadProbe {
 public:
  virtual ~ITrafficRoadProbe() = default;
  virtual bool TryGetGround(engine::Vec3 routePosition, const engine::Quat& heading,
                            TrafficGroundPose& ground) = 0;
  // Metres of free road ahead of a car at this pose, at most `distance`.
  virtual float GetClearDistance(engine::Vec3 position, const engine::Quat& rotation, float distance) = 0;
};

class ITrafficRecoveryProbe {
 public:
  virtual ~ITrafficRecoveryProbe() = default;
  virtual bool IsClear(engine::Vec3 position,
                       const engine::Quat& rotation) = 0;  // the car would touch nothing there
};

// Whatever moves.
class ITrafficVehicleObserver {
 public:
  virtual ~ITrafficVehicleObserver() = default;
  // `elapsed`: seconds since the last call. With a `contactRange` it looks only so far and only for contacts.
  virtual TrafficObservation Observe(const TrafficRoute& route, float distance,
                                     const VehicleMotionState& motion, float desiredSpeed, float elapsed,
                                     float contactRange) = 0;
  virtual void Reset() = 0;
};

// Wheels and engine sound while no vehicle physics runs.
class ITrafficVehiclePresentation {
 public:
  virtual ~ITrafficVehiclePresentation() = default;
  virtual void Activate() = 0;
  // `distance`: metres driven in this step. The viewer's distance is 0 for a car that is near.
  virtual void Step(const engine::Quat& roadRotation, const engine::Quat& bodyRotation, float curvature,
                    float distance, float deltaTime, float viewerDistanceSquared) = 0;
  virtual void Deactivate() = 0;
};

// A car's measures in metres, from its root.
struct TrafficVehicleSize {
  float Width = 0;
  float Front = 0, Rear = 0;    // the axles, forwards
  float RideHeight = 0;         // of the root above the road
  float MaximumSteerAngle = 0;  // degrees; 0: that of the settings
  float Wheelbase() const { return Front - Rear; }
};

}  // namespace vehicles
