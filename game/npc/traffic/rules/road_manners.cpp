#include "game/npc/traffic/rules/road_manners.h"

#include <algorithm>

#include "engine/math/measures.h"
#include "engine/scene/node.h"
#include "game/vehicles/features/ai/traffic_car_driver_brain.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_motor.h"

namespace npc {

using engine::FlatDistance;
using engine::Vec3;

namespace {

constexpr float kShortestWay = 28,
                kWayTime = 1.5f;              // m, enough to lead through a crossing, and s of driving on top
constexpr float kMoving = 1;                  // m/s
constexpr float kBesidePerson = 1.7f;         // m from the car's middle line
constexpr float kBrushing = 1.5f, kTail = 2;  // m from that line, and of it behind the middle
constexpr float kMakesRoom = 7;               // m before a car's middle
constexpr float kBesideCar = 2.2f;            // m between the middle lines of two in one lane
constexpr float kSameDirection = 0.3f;        // cosine; one who has turned off ahead is still followed
constexpr float kStorey = 3;                  // m; he is on a bridge, or under it
// Seconds for which a person is expected to keep going: more would stop the cars for all who walk towards a kerb.
constexpr float kLeastGuess = 0.5f, kLongestGuess = 2;
constexpr float kLeastSpeed = 2;     // m/s at which a standing car is expected to set off
constexpr float kFastestRunner = 7;  // m/s

float DistanceToLine(Vec3 point, Vec3 from, Vec3 to) {
  const Vec3 along = (to - from).Flat();
  const float share = Vec3::Dot(point - from, along) / std::max(along.SqrLength(), 1e-6f);
  return FlatDistance(point, from + along * engine::Clamp01(share));
}

}  // namespace

// Along his route if he keeps to it; else straight on, or straight back.
RoadManners::Way RoadManners::WayOf(Driver& driver) {
  const vehicles::VehicleMotionState motion = driver.Motion();
  const float speed = motion.Velocity.Flat().Length();
  Way way{&driver, motion.Rotation.Forward().Flat().Normalized(), speed};
  const bool reverses = speed > kMoving && Vec3::Dot(motion.Velocity, way.heading) < 0;

  const vehicles::TrafficVehicleMotor* motor = driver.Motor();
  const vehicles::TrafficRoute* route = driver.KeepsToRoute() && !reverses ? motor->Route() : nullptr;
  for (float ahead = 0; ahead < kShortestWay + speed * kWayTime; ahead += Way::kStep) {
    way.points.push_back(route ? route->PositionAt(motor->Distance() + ahead)
                               : motion.Position + way.heading * (reverses ? -ahead : ahead));
  }
  return way;
}

bool RoadManners::Way::IsNear(Vec3 place) const {
  const float reach = float(points.size()) * kStep + kFastestRunner * kLongestGuess;
  return (place - points[0]).SqrLength() < reach * reach;
}

std::optional<float> RoadManners::Way::DistanceTo(const Person& person) const {
  if (!IsNear(person.place)) return std::nullopt;
  for (size_t i = 1; i < points.size(); ++i) {
    const float ahead = float(i) * kStep;
    const float guess = std::min(kLeastGuess + ahead / std::max(speed, kLeastSpeed), kLongestGuess);
    if (std::fabs(person.place.y - points[i].y) < kStorey &&
        DistanceToLine(points[i], person.place, person.place + person.velocity * guess) < kBesidePerson) {
      return ahead;
    }
  }
  return std::nullopt;
}

bool RoadManners::Way::Brushes(const Person& person) const {
  return std::fabs(person.place.y - points[0].y) < kStorey &&
         DistanceToLine(person.place, points[0] - heading * kTail, points[0]) < kBrushing;
}

std::optional<float> RoadManners::Way::DistanceBehind(const Way& other) const {
  const Vec3 place = other.points[0];
  if (!IsNear(place) || Vec3::Dot(heading, other.heading) < kSameDirection ||
      Vec3::Dot(place - points[0], heading + other.heading) <= 0) {
    return std::nullopt;
  }
  const auto nearest =
      std::ranges::min_element(points, {}, [&](Vec3 point) { return (point - place).SqrLength(); });
  if (Vec3::Distance(*nearest, place) > kBesideCar) return std::nullopt;
  return float(nearest - points.begin()) * kStep;
}

void RoadManners::Update(std::span<Driver* const> drivers, std::span<const Person> people) {
  _ways.clear();
  for (Driver* driver : drivers) {
    if (driver->OwnsVehicle()) _ways.push_back(WayOf(*driver));
  }
  for (const Way& way : _ways) {
    Driver::Outlook outlook;
    for (const Person& person : people) {
      outlook.ToPerson = std::min(outlook.ToPerson, way.DistanceTo(person).value_or(vehicles::kUnlimited));
      outlook.IsBrushing |= way.Brushes(person);
    }
    for (const Way& other : _ways) {
      const std::optional<float> behind = &other == &way ? std::nullopt : way.DistanceBehind(other);
      if (!behind || *behind >= outlook.ToLeader) continue;
      outlook.ToLeader = *behind;
      outlook.Leader = other.driver;
    }
    way.driver->SetOutlook(outlook);
  }
}

bool RoadManners::IsCarComing(Vec3 from, Vec3 to, bool onlyMoving) const {
  return std::ranges::any_of(_ways, [&](const Way& way) {
    return (!onlyMoving || way.speed > kMoving) && std::ranges::any_of(way.points, [&](Vec3 point) {
             return std::fabs(point.y - from.y) < kStorey && DistanceToLine(point, from, to) < kBesidePerson;
           });
  });
}

std::optional<Vec3> RoadManners::WayOutOfLane(Vec3 place) const {
  for (const Way& way : _ways) {
    const std::optional<float> ahead = way.DistanceTo({place, {}});
    if (!ahead || *ahead > kMakesRoom) continue;
    const Vec3 right = Vec3::Cross(Vec3::Up(), way.heading);
    return Vec3::Dot(place - way.points[size_t(*ahead / Way::kStep)], right) < 0 ? -right : right;
  }
  return std::nullopt;
}

}  // namespace npc
