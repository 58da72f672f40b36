/*
 * Holds the limits within which the traffic settings make sense, the test whether a car's motion
 * fits its route, and the lists of fields for the archive. The group for observation is judged as
 * part of the vehicle settings. The group for recovery is not; TryProject and
 * TrafficVehicleRecovery ask for its validity themselves before they use it.
 */
#include "game/vehicles/physics/traffic/traffic_vehicle_settings.h"

#include "engine/data/archive.h"
#include "game/vehicles/physics/simulation/vehicle_simulation.h"
#include "game/vehicles/physics/traffic/traffic_route.h"

namespace vehicles {

using engine::Vec3;

namespace {

constexpr float kLongestProjection = 30;  // m along the route
constexpr float kMostRollingBack = 0.1f;  // m/s

// NaN fails every comparison, so it is refused here and in UpTo without a test of its own.
bool Within(float value, float low, float high) { return value >= low && value <= high; }
// Unlike Within with a low of 0, this refuses zero.
bool UpTo(float value, float high) { return value > 0 && value <= high; }
constexpr auto Positive = TrafficVehicleSettings::Positive;

}  // namespace

bool TrafficObservationSettings::IsValid() const {
  // The quotient bounds the number of moments in a forecast: each may be in range alone, yet a
  // long horizon with a short step can still be too many.
  return Within(Horizon, 1, 5) && Within(PredictionStep, 0.1f, 0.5f) &&
         Horizon / PredictionStep <= kMostSteps && Within(Range, 15, 80) &&
         Within(PhysicsLeadTime, 0.1f, 0.6f) && Positive(MinimumImpactSpeed) && Within(Margin, 0, 0.5f) &&
         Within(ReleaseDelay, 0, 1);
}

bool TrafficRecoverySettings::IsValid() const {
  return UpTo(CheckInterval, 1) && Positive(ImpactDelay) && Positive(StableTime) && UpTo(MaximumSpeed, 10) &&
         UpTo(MaximumAngularSpeed, 0.5f) && UpTo(MaximumLateralSpeed, 1) &&
         UpTo(MaximumVerticalSpeed, 0.5f) && Within(MaximumTilt, 1, 20) &&
         Within(MaximumHeadingAngle, 1, 20) && Within(MaximumDistance, 0.1f, 1) &&
         Within(MaximumHeight, 0.05f, 0.3f);
}

bool TrafficVehicleSettings::IsValid() const {
  bool drives = Positive(Acceleration) && Positive(Braking) && Positive(Jerk) &&
                Positive(LateralAcceleration) && Within(MaximumTurnRate, 30, 120) &&
                Within(MaximumSteerAngle, 10, 60);
  bool routes = Within(PathSampleDistance, 0.1f, 2) && Within(MaximumPathDeviation, 0.1f, 2) &&
                Positive(MaximumCornerTrim) && Positive(EntryDistance) && UpTo(EntryAngle, 30);
  bool looks = Positive(SafetyGap) && Within(FollowingTime, 0, 5) && Within(ObstacleInterval, 0.02f, 0.25f) &&
               Within(MaximumSlope, 5, 60) && Positive(GroundSearchHeight) && Observation.IsValid();
  bool sways = Within(MaximumBodyPitch, 0, 5) && Within(MaximumBodyRoll, 0, 5) && Positive(BodyResponse);
  // A contact must be seen by one look at least before it happens.
  bool seesInTime = Observation.PhysicsLeadTime + 0.0001f >= ObstacleInterval + 0.05f;
  // The longest interval of 0.25 s needs a lead time of 0.3 s. The 0.0001 lets equal values pass
  // in spite of rounding.
  return drives && routes && looks && sways && seesInTime;
}

// One bad component spoils the whole sum, so a single test finds it. A quaternion near zero is
// refused because it gives no direction; unit length is not demanded.
bool TrafficVehicleSettings::Finite(const engine::Quat& value) {
  float square = engine::Quat::Dot(value, value);
  return std::isfinite(square) && square > 0.001f;
}

bool TrafficVehicleSettings::Finite(const VehicleMotionState& motion) {
  return Finite(motion.Position) && Finite(motion.Rotation) && Finite(motion.Velocity) &&
         Finite(motion.AngularVelocity);
}

// Finds where on the route the car is now, starting from where it was last known to be. The cheap
// tests of speed come before the search along the route. When one of them fails the distance is 0,
// but after a later failure it may hold a place that must not be used.
bool TrafficRecoverySettings::TryProject(const TrafficRoute& route, float previousDistance,
                                         const VehicleMotionState& motion, float& distance,
                                         float drivingLimit) const {
  distance = 0;
  if (!IsValid() || !Within(drivingLimit, 0, kMostTrafficSpeed) || !std::isfinite(previousDistance) ||
      !TrafficVehicleSettings::Finite(motion)) {
    return false;
  }
  // The higher of the two speeds counts, so a driving limit of 0 leaves just the recovery's own
  // maximum. The vertical test refuses a car that is falling or bouncing.
  if (motion.Speed() > std::max(MaximumSpeed, drivingLimit) ||
      motion.AngularVelocity.Length() > MaximumAngularSpeed ||
      std::fabs(motion.Velocity.y) > MaximumVerticalSpeed) {
    return false;
  }

  // The window reaches as far as the car can have come since, so a route that passes nearby again
  // later is not mistaken for this place. From 100 m, with 4 m moved and a maximum distance of 1
  // m, it runs from 99 to 105 m. The metre behind allows for a little rolling back.
  float moved = (motion.Position - route.PositionAt(previousDistance)).Flat().Length();
  float windowEnd = previousDistance + std::min(moved + MaximumDistance, kLongestProjection);
  if (!route.TryProjectWindow(motion.Position, previousDistance - 1, windowEnd, MaximumDistance, distance)) {
    return false;
  }

  // Both directions are laid flat, so a slope does not count as a wrong heading.
  Vec3 along = route.Evaluate(distance).Forward.Flat().Normalized(), nose = motion.Rotation.Forward().Flat();
  // A nose that points almost straight up or down has no usable heading and is refused. The cross
  // product is the sideways direction of the route, so sliding across it and rolling backwards
  // along it are limited separately.
  return nose.SqrLength() > 0.01f && Vec3::Angle(along, nose) <= MaximumHeadingAngle &&
         std::fabs(Vec3::Dot(motion.Velocity, Vec3::Cross(Vec3::Up(), along))) <= MaximumLateralSpeed &&
         Vec3::Dot(motion.Velocity, along) >= -kMostRollingBack;
}

// A setting that is not listed here never reaches the archive, so a new member needs an entry as
// well.
void TrafficObservationSettings::Fields(engine::Archive& a) {
  a("Horizon", Horizon)("PredictionStep", PredictionStep)("Range", Range)("PhysicsLeadTime", PhysicsLeadTime);
  a("DistantRange", DistantRange)("DistantInterval", DistantInterval);
  a("SuspendDistantPresentation", SuspendDistantPresentation)("MinimumImpactSpeed", MinimumImpactSpeed);
  a("Margin", Margin)("ReleaseDelay", ReleaseDelay)("Yields", Yields);
}

void TrafficRecoverySettings::Fields(engine::Archive& a) {
  a("CheckInterval", CheckInterval)("ImpactDelay", ImpactDelay)("StableTime", StableTime);
  a("MaximumSpeed", MaximumSpeed)("MaximumAngularSpeed", MaximumAngularSpeed);
  a("MaximumLateralSpeed", MaximumLateralSpeed)("MaximumVerticalSpeed", MaximumVerticalSpeed);
  a("MaximumTilt", MaximumTilt)("MaximumHeadingAngle", MaximumHeadingAngle);
  a("MaximumDistance", MaximumDistance)("MaximumHeight", MaximumHeight);
}

void TrafficVehicleSettings::Fields(engine::Archive& a) {
  a("Acceleration", Acceleration)("Braking", Braking)("Jerk", Jerk)("LateralAcceleration",
                                                                    LateralAcceleration);
  a("MaximumTurnRate", MaximumTurnRate)("MaximumSteerAngle", MaximumSteerAngle);
  a("PathSampleDistance", PathSampleDistance)("MaximumPathDeviation", MaximumPathDeviation);
  a("MaximumCornerTrim", MaximumCornerTrim)("EntryDistance", EntryDistance)("EntryAngle", EntryAngle);
  a("SafetyGap", SafetyGap)("FollowingTime", FollowingTime)("ObstacleInterval", ObstacleInterval);
  a("MaximumSlope", MaximumSlope)("GroundSearchHeight", GroundSearchHeight);
  a("MaximumBodyPitch", MaximumBodyPitch)("MaximumBodyRoll", MaximumBodyRoll)("BodyResponse", BodyResponse);
  // The two groups go in as whole objects under their own names, so their fields cannot clash with
  // those above.
  a("Observation", Observation)("Recovery", Recovery);
}

}  // namespace vehicles
