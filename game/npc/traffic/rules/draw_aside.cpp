#include "game/npc/traffic/rules/draw_aside.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/physics/physics.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/traffic/rules/detour.h"
#include "game/vehicles/features/ai/traffic_car_driver_brain.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_motor.h"

namespace npc {

using engine::FlatDistance;
using engine::Vec3;

namespace {

constexpr float kMoving = 3;  // m/s; where one stands, the police have closed the street
constexpr float kHeard = 30, kHeardFor = 2, kFar = 70;  // m, s of its way on top, m at most
constexpr float kStreet = 8;                            // m to each side of its way
constexpr float kStorey = 3;                            // m; it is on a bridge, or under it
constexpr float kSameWay = 0.8f;                        // cosine
constexpr float kAside = 1.9f, kStands = 6;             // m
constexpr float kCrossing = 15, kBeforeCrossing = 35;   // m from its middle: where he waits, and from where
constexpr float kPatience = 8, kPassed = 6;             // s, m

// Where it is from the siren's point of view: x to the right, z ahead.
Vec3 SeenFrom(const DrawAside::Siren& siren, Vec3 place) {
  const Vec3 heading = siren.velocity.Flat().Normalized(), way = place - siren.place;
  return {Vec3::Dot(way, Vec3::Cross(Vec3::Up(), heading)), way.y, Vec3::Dot(way, heading)};
}

bool IsOnItsWay(const DrawAside::Siren& siren, Vec3 place) {
  const float reach = std::min(kHeard + siren.velocity.Length() * kHeardFor, kFar);
  const Vec3 seen = SeenFrom(siren, place);
  return siren.velocity.Length() > kMoving && seen.z > 0 && seen.z < reach && std::fabs(seen.x) < kStreet &&
         std::fabs(seen.y) < kStorey;
}

}  // namespace

bool DrawAside::IsNearCrossing(Vec3 place) const {
  return std::ranges::any_of(_crossings,
                             [&](Vec3 crossing) { return FlatDistance(place, crossing) < kCrossing; });
}

void DrawAside::Update(std::span<Driver* const> drivers, std::span<const Siren> sirens) {
  const float now = engine::TheClock().Time();
  auto isStillThere = [&](const Driver& driver) {
    return std::ranges::any_of(sirens, [&](const Siren& siren) {
      return IsOnItsWay(siren, driver.Motion().Position + siren.velocity.Flat().Normalized() * kPassed);
    });
  };
  // Until he is back in his lane: from where he is now he would draw onto the pavement.
  std::erase_if(_stops, [&](const Stop& stop) {
    const Driver* driver = stop.driver.Get();
    return !driver || !driver->OwnsVehicle() ||
           (FlatDistance(driver->Motion().Position, stop.place) > stop.wayBack && !isStillThere(*driver));
  });
  for (Driver* driver : drivers) {
    if (!driver->OwnsVehicle() || !driver->IsUsingTraffic() || driver->IsHeldBack()) continue;
    const auto stop = std::ranges::find(_stops, driver, [](const Stop& one) { return one.driver.Get(); });
    if (stop != _stops.end()) {
      if (now - stop->since < kPatience && isStillThere(*driver)) driver->WaitBefore(stop->place);
      continue;
    }
    for (const Siren& siren : sirens) {
      if (siren.velocity.Length() < kMoving) continue;
      WaitBeforeCrossing(*driver, siren);
      if (IsOnItsWay(siren, driver->Motion().Position) && MakeWay(*driver, siren)) break;
    }
  }
}

bool DrawAside::MakeWay(Driver& driver, const Siren& siren) {
  const Vec3 forward = driver.Motion().Rotation.Forward();
  if (std::fabs(Vec3::Dot(forward, siren.velocity.Normalized())) < kSameWay) return false;
  const vehicles::TrafficVehicleMotor& motor = *driver.Motor();
  const vehicles::TrafficRoute& route = *motor.Route();
  const float here = motor.Distance(), swing = 1.3f * motor.ShortestSwing(kAside) + driver.Motion().Speed();
  const Detour detour{kAside, here, here + swing, here + swing + kStands, here + 2 * swing + kStands};
  if (detour.isBack > route.Length() - Detour::kTail || IsNearCrossing(route.PositionAt(detour.isOut)))
    return false;
  static const engine::LayerMask layers = engine::LayerMask(
      core::TagsLayers::GetPhysicsLayerMask(core::TagsLayers::LayerIndex(core::TagsLayers::Vehicles)));
  if (!detour.IsFree(route, layers)) return false;
  const Vec3 place = detour.PositionAt(route, detour.isOut + 1);
  if (!driver.TryTakeDetour(detour.PathAlong(route, here))) return false;
  _stops.push_back({&driver, place, detour.isBack - detour.isOut, engine::TheClock().Time()});
  return true;
}

// Those who come from the side, or would turn off before it. Whoever is already on it had better clear it.
void DrawAside::WaitBeforeCrossing(Driver& driver, const Siren& siren) const {
  const Vec3 place = driver.Motion().Position, forward = driver.Motion().Rotation.Forward();
  if (Vec3::Dot(forward, siren.velocity.Normalized()) > kSameWay) return;
  for (Vec3 crossing : _crossings) {
    const Vec3 way = crossing - place;
    const float ahead = Vec3::Dot(way, forward);
    if (ahead < kCrossing - 1 || ahead > kBeforeCrossing || (way - forward * ahead).Flat().Length() > kStreet)
      continue;
    if (IsOnItsWay(siren, crossing)) driver.WaitBefore(place + forward * std::max(ahead - kCrossing, 0.1f));
  }
}

}  // namespace npc
