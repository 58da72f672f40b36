#pragma once

#include "engine/math/vec.h"

namespace npc {

// A vehicle with its siren on, as the town's drivers hear it.
struct Siren {
  int id = 0;  // of its vehicle
  engine::Vec3 place, velocity;

  bool IsUnderWay() const;  // where one stands, the police have closed the street
  // So soon that somebody there, who needs so many seconds for it, had better make way.
  bool ComesTo(engine::Vec3 place, float seconds = 2) const;
  bool GoesTheWayOf(engine::Vec3 heading) const;
};

}  // namespace npc
