/*
 * Gets a driver out of a siren's way with a short detour to the side and a place on it to stop.
 * Update first forgets the stops that are over, then takes the drivers in turn: one with a stop on
 * record may be told to wait there, another gets a stop from MakeWay if he has room. _stops
 * carries this from call to call, so nobody draws aside twice for one siren on his way back.
 */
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

constexpr float kAside = 1.9f, kStands = 6;  // m
constexpr float kCrossing = 15;              // m from its middle, where nobody stops
constexpr float kPatience = 8, kPassed = 6;  // s, m

}  // namespace

bool DrawAside::IsNearCrossing(Vec3 place) const {
  return std::ranges::any_of(_crossings,
                             [&](Vec3 crossing) { return FlatDistance(place, crossing) < kCrossing; });
}

void DrawAside::Update(std::span<Driver* const> drivers, std::span<const Siren> sirens) {
  const float now = engine::TheClock().Time();
  auto isStillThere = [&](const Driver& driver) {
    return std::ranges::any_of(sirens, [&](const Siren& siren) {
      // The point asked about lies 6 m beyond him in the siren's direction, so he stays until it
      // is done with that too.
      return siren.ComesTo(driver.Motion().Position + siren.velocity.Flat().Normalized() * kPassed);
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
      // After 8 s he drives on, but his stop stays on record, which keeps him from a second
      // detour.
      if (now - stop->since < kPatience && isStillThere(*driver)) driver->WaitBefore(stop->place);
      continue;
    }
    for (const Siren& siren : sirens) {
      if (siren.ComesTo(driver->Motion().Position) && MakeWay(*driver, siren)) break;
    }
  }
}

bool DrawAside::MakeWay(Driver& driver, const Siren& siren) {
  const Vec3 forward = driver.Motion().Rotation.Forward();
  // A siren that crosses his way is no reason to draw aside.
  if (!siren.GoesTheWayOf(forward) && !siren.GoesTheWayOf(-forward)) return false;
  const vehicles::TrafficVehicleMotor& motor = *driver.Motor();
  const vehicles::TrafficRoute& route = *motor.Route();
  // With a shortest swing of 10 m at 8 m/s he swings over 21 m. From 100 he is out at 121, keeps
  // aside until 127 and is back at 148.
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

}  // namespace npc
