#pragma once
// A bulge of a driver's route: he swings out of his lane, and back into it further on.

#include "game/vehicles/physics/simulation/vehicle_simulation.h"
#include "game/vehicles/physics/traffic/traffic_route.h"

namespace npc {

struct Detour {
  static constexpr float kHalfWidth = 1.05f;  // m, of a car
  static constexpr float kTail = 5;           // m of the route behind him that the new one needs

  float aside, begins, isOut, turnsBack, isBack;  // m to the right, and along the route

  float At(float distance) const;
  engine::Vec3 PositionAt(const vehicles::TrafficRoute& route, float distance) const;
  vehicles::TrafficPath PathAlong(const vehicles::TrafficRoute& route, float here) const;
  // Of whatever lies on these layers, from where he is out to where he turns back.
  bool IsFree(const vehicles::TrafficRoute& route, uint32_t layers) const;
};

engine::Vec3 RightOf(const vehicles::TrafficRouteSample& sample);

}  // namespace npc
