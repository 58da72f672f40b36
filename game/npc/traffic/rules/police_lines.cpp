#include "game/npc/traffic/rules/police_lines.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "game/vehicles/features/ai/traffic_car_driver_brain.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_motor.h"

namespace npc {

using engine::FlatDistance;
using engine::Vec3;

namespace {

constexpr float kLookAhead = 60, kStep = 1;           // m
constexpr float kDistance = 18;                       // m that a driver keeps away
constexpr float kBeside = 7;                          // m: a way that leads past so near is closed
constexpr float kBlocked = 3;                         // m: he would touch it
constexpr float kStorey = 3;                          // m; it is on a bridge, or under it
constexpr float kCrossing = 15;                       // m from its middle to where drivers wait before it
constexpr float kStanding = 2.5f, kReopensAfter = 4;  // m/s, s
constexpr float kBraking = 4, kCrawl = 1;             // m/s², m/s
constexpr float kOvershoot = 3;                       // m beyond his line at which he may have stopped
constexpr float kPatience = 25, kHemmedInPatience = 50, kAttempt = 15;  // s

// Who stands beside it for long, and has found no room to turn round, tries to creep past. One whom physics has would
// push his way through, so he waits longer.
bool TriesToPass(const PoliceLines::Driver& driver, Vec3 scene) {
  const float patience = driver.IsUsingTraffic() ? kPatience : kHemmedInPatience;
  return FlatDistance(driver.Motion().Position, scene) < kDistance + kOvershoot &&
         std::fmod(driver.StandingTime(), patience + kAttempt) > patience;
}

}  // namespace

void PoliceLines::Remember(std::span<const Siren> sirens) {
  const float now = engine::TheClock().Time();
  std::erase_if(_scenes, [now](const auto& one) { return one.second.until < now; });
  for (const Siren& siren : sirens) {
    if (siren.velocity.Length() < kStanding) _scenes[siren.id] = {siren.place, now + kReopensAfter};
  }
}

void PoliceLines::Update(std::span<Driver* const> drivers, std::span<const Siren> sirens) {
  Remember(sirens);
  for (Driver* driver : drivers) driver->HoldBackAt(FindLine(*driver));
}

bool PoliceLines::IsClosed(std::span<const Vec3> way) const {
  for (size_t i = 1; i < way.size(); ++i) {
    const Vec3 along = (way[i] - way[i - 1]).Flat();
    for (const auto& [id, scene] : _scenes) {
      const float share = Vec3::Dot(scene.place - way[i - 1], along) / std::max(along.SqrLength(), 1e-3f);
      const Vec3 nearest = way[i - 1] + (way[i] - way[i - 1]) * engine::Clamp01(share);
      if (std::fabs(nearest.y - scene.place.y) < kStorey && FlatDistance(nearest, scene.place) < kBeside)
        return true;
    }
  }
  return false;
}

std::optional<Vec3> PoliceLines::FindLine(const Driver& driver) const {
  if (!driver.OwnsVehicle()) return std::nullopt;
  const Vec3 place = driver.Motion().Position;
  std::optional<Vec3> nearest;
  for (const auto& [id, scene] : _scenes) {
    if (FlatDistance(place, scene.place) > kLookAhead || std::fabs(place.y - scene.place.y) > kStorey)
      continue;
    const std::optional<Vec3> line = FindLine(driver, scene.place);
    if (line && (!nearest || FlatDistance(place, *line) < FlatDistance(place, *nearest))) nearest = line;
  }
  return nearest;
}

std::optional<Vec3> PoliceLines::FindLine(const Driver& driver, Vec3 scene) const {
  if (TriesToPass(driver, scene)) return std::nullopt;
  const vehicles::VehicleMotionState motion = driver.Motion();
  const Vec3 forward = motion.Rotation.Forward();
  if (!driver.KeepsToRoute()) {  // he was pushed or shot at
    const Vec3 way = (scene - motion.Position).Flat();
    const bool isAhead = Vec3::Dot(way.Normalized(), forward) > 0.3f && way.Length() < kDistance + kBeside;
    return isAhead ? std::optional(motion.Position) : std::nullopt;
  }
  const vehicles::TrafficRoute& route = *driver.Motor()->Route();
  const float here = driver.Motor()->Distance();
  float least = vehicles::kUnlimited, nearest = here, line = vehicles::kUnlimited;
  for (float at = here; at < here + kLookAhead; at += kStep) {
    const float away = FlatDistance(route.PositionAt(at), scene);
    if (away < least) least = away, nearest = at;
    if (away < kDistance) line = std::min(line, at);
  }
  if (least > kBeside || nearest <= here + kStep) return std::nullopt;
  const float speed = motion.Speed(), needed = driver.IsHeldBack() ? 0 : speed * speed / (2 * kBraking);
  if (FlatDistance(route.PositionAt(here), scene) < kDistance - kOvershoot || line - here < needed) {
    // Too late: he drives on while he can.
    return least < kBlocked && speed < kCrawl ? std::optional(motion.Position) : std::nullopt;
  }

  // Not on a crossing, unless he is there already.
  for (Vec3 crossing : _crossings) {
    auto isOnIt = [&](float at, float reach) { return FlatDistance(route.PositionAt(at), crossing) < reach; };
    if (!isOnIt(line, kCrossing) || isOnIt(here, kCrossing - kOvershoot)) continue;
    float before = line;
    while (before > here && isOnIt(before, kCrossing)) before -= kStep / 2;
    if (before - here >= needed) line = std::max(before, here);
  }
  return route.PositionAt(line);
}

}  // namespace npc
