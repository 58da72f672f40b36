#pragma once
// How a car moves in traffic. Metres, seconds and degrees. A car whose settings are not valid never enters traffic.

#include <limits>

#include "engine/math/vec.h"

namespace engine {
class Archive;
}

namespace vehicles {

class TrafficRoute;
struct VehicleMotionState;

inline constexpr float kUnlimited = std::numeric_limits<float>::infinity();
inline constexpr float kMostTrafficSpeed = 60;  // m/s

// Looking out for others.
struct TrafficObservationSettings {
  static constexpr int kMostSteps = 32;  // of a forecast

  float Horizon = 2.5f;          // how far ahead in time
  float PredictionStep = 0.25f;  // between two samples of the forecast
  float Range = 40;
  float PhysicsLeadTime = 0.3f;  // a contact this near in time hands the car to physics
  // Far from the player a car looks less far and less often, and its wheels and engine rest.
  float DistantRange = 30;
  float DistantInterval = 0.2f;
  bool SuspendDistantPresentation = true;
  float MinimumImpactSpeed = 0.5f;  // m/s; slower touches are not forecast
  float Margin = 0.15f;             // around every body
  float ReleaseDelay = 0.3f;        // before a lowered speed limit may rise again
  // With a driver too it slows for whoever is ahead and gives way to whoever crosses. Without this he only swerves.
  bool Yields = false;

  bool IsValid() const;
  void Fields(engine::Archive& a);
};

// When a car that was knocked out of traffic may return to it.
struct TrafficRecoverySettings {
  float CheckInterval = 0.25f;
  float ImpactDelay = 1.5f;            // of quiet after the last impact
  float StableTime = 0.75f;            // for which all the rest must hold
  float MaximumSpeed = 4;              // m/s, unless its driver may go faster
  float MaximumAngularSpeed = 0.15f;   // rad/s
  float MaximumLateralSpeed = 0.35f;   // m/s
  float MaximumVerticalSpeed = 0.25f;  // m/s
  float MaximumTilt = 10;
  float MaximumHeadingAngle = 12;
  float MaximumDistance = 0.75f;  // from the route
  float MaximumHeight = 0.15f;    // above or below its place on the road

  bool IsValid() const;
  // Where on the route, a little beyond `previousDistance`, a car that moves like this would fit.
  bool TryProject(const TrafficRoute& route, float previousDistance, const VehicleMotionState& motion,
                  float& distance, float drivingLimit) const;
  void Fields(engine::Archive& a);
};

struct TrafficVehicleSettings {
  float Acceleration = 7.5f;         // m/s²
  float Braking = 4.5f;              // m/s²
  float Jerk = 35;                   // m/s³
  float LateralAcceleration = 2.5f;  // m/s², in curves
  float MaximumTurnRate = 80;        // degrees a second
  float MaximumSteerAngle = 40;      // when its wheels name none
  float PathSampleDistance = 0.5f;
  float MaximumPathDeviation = 1.5f;  // of the smooth route from its path
  float MaximumCornerTrim = 8;        // so much of a corner's legs may become a curve
  float EntryDistance = 1;            // so far beside a route it can be entered
  float EntryAngle = 15;
  float SafetyGap = 2;
  float FollowingTime = 0.6f;
  float ObstacleInterval = 0.1f;  // between two looks ahead
  float MaximumSlope = 35;
  float GroundSearchHeight = 1.5f;
  float MaximumBodyPitch = 2, MaximumBodyRoll = 3;  // only for the eye
  float BodyResponse = 5;                           // how fast those follow, per second
  TrafficObservationSettings Observation;
  TrafficRecoverySettings Recovery;

  bool IsValid() const;
  // m/s². Plans leave some of the brakes in hand.
  float PlannedBraking() const { return Braking * 0.7f; }
  // Metres that pass at this speed before the car has reacted.
  float Headway(float speed) const { return speed * (FollowingTime + ObstacleInterval); }
  void Fields(engine::Archive& a);

  static bool Positive(float value) { return value > 0 && value < kUnlimited; }
  static bool Finite(float value) { return std::isfinite(value); }
  static bool Finite(engine::Vec3 value) { return value.IsFinite(); }
  static bool Finite(const engine::Quat& value);
  static bool Finite(const VehicleMotionState& motion);
};

}  // namespace vehicles
