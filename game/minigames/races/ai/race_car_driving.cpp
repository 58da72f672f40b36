/*
 * Turns the shape of a path into speed limits, and reads and checks the settings for that.
 * GetCornerSpeed rates a single bend, GetAllowedSpeed adds the room left for braking, and
 * GetRouteSpeed takes the lowest such limit along the path. Lengths are measured on the flat, so
 * slopes do not count.
 */
#include "game/minigames/races/ai/race_car_driving.h"

#include "engine/data/archive.h"
#include "game/vehicles/features/driving/driver_settings.h"

ENGINE_ASSET(minigames::RacesCarDriverConfig);

namespace minigames {

using engine::Vec3;

namespace {

constexpr float kKmh = 3.6f;  // in one m/s
// Bends below the first are taken as straight. Those above the second count as the second, because
// the tangent of half the angle grows without bound towards 180 degrees.
constexpr float kStraight = 10, kHairpin = 150;
constexpr float kShortestStretch = 0.1f;

}  // namespace

void RaceCarDrivingSettings::Fields(engine::Archive& a) {
  a("ExitDistance", ExitDistance)("CornerSpeed", CornerSpeed);
  a("BrakingDeceleration", BrakingDeceleration)("BrakingMargin", BrakingMargin);
}

void RacesCarDriverConfig::Fields(engine::Archive& a) {
  a("CarDriverSettings", CarDriverSettings)("CarDriving", CarDriving);
}

void RacesCarDriverConfig::Check(const std::function<void(std::string)>& report) const {
  if (!CarDriverSettings) report("CarDriverSettings is needed");
}

// With a CornerSpeed of 50, a bend of 90 degrees gives 50 km/h, since tan 45° is 1; 60 degrees
// gives about 66, and 150 or more about 26.
float RaceCarSpeedPlanner::GetCornerSpeed(float maxSpeed, float angle,
                                          const RaceCarDrivingSettings& settings) {
  if (angle < kStraight) return maxSpeed;
  return std::min(maxSpeed, settings.CornerSpeed /
                                std::sqrt(std::tan(std::min(angle, kHairpin) * engine::kDegToRad / 2)));
}

float RaceCarSpeedPlanner::GetAllowedSpeed(float maxSpeed, float angle, float distance,
                                           const RaceCarDrivingSettings& settings) {
  const float corner = GetCornerSpeed(maxSpeed, angle, settings) / kKmh;
  const float room = std::max(distance - settings.BrakingMargin, 0.0f);
  // Speed from which a steady deceleration gets down to the corner speed within the room. For a
  // corner at 50 km/h (13.9 m/s), 31 m away with a margin of 6 and a deceleration of 6, that is
  // sqrt(193 + 2 * 6 * 25) = 22.2 m/s, or 80 km/h.
  return std::min(maxSpeed, kKmh * std::sqrt(corner * corner + 2 * settings.BrakingDeceleration * room));
}

float RaceCarSpeedPlanner::GetRouteSpeed(Points points, int index, Vec3 position, Vec3 forward,
                                         float maxSpeed, const RaceCarDrivingSettings& settings) {
  Vec3 heading = forward.Flat();
  float travelled = 0, limit = maxSpeed;
  for (size_t i = size_t(index); i < points.size(); ++i) {
    const Vec3 stretch = (points[i] - position).Flat();
    // The position is not moved on here, so a tiny stretch is merged into the next one and its
    // random direction makes no false corner.
    if (stretch.Length() < kShortestStretch) continue;
    limit = std::min(limit, GetAllowedSpeed(maxSpeed, Vec3::Angle(heading, stretch), travelled, settings));
    // Added only after the limit is taken, because the bend lies at the start of the stretch, not
    // at its end.
    travelled += stretch.Length();
    heading = stretch, position = points[i];
  }
  return limit;
}

// Length of the way from the position through the waypoints up to the target index; zero if that
// lies before the index.
float RaceCarSpeedPlanner::GetDistance(Points points, int index, int targetIndex, Vec3 position) {
  float distance = 0;
  for (int i = index; i <= targetIndex; ++i) {
    distance += (points[size_t(i)] - position).Flat().Length();
    position = points[size_t(i)];
  }
  return distance;
}

}  // namespace minigames
