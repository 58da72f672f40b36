#pragma once
// The look of a moment of the day: read from the picture's environment, mixed, and put back into it.

#include "game/scene/day_night/day_night_cycle_manager_data.h"

namespace scene {

struct DayNightLook {
  // What is seen now; shadow modes, angle and period are left out.
  static EnvironmentParameters Capture();
  // All but the sun's direction. At 0 `from` is seen, at 1 `to`.
  static void Apply(const EnvironmentParameters& from, const EnvironmentParameters& to, float t);
  static void Apply(const EnvironmentParameters& look) { Apply(look, look, 1); }
  // Everything; what cannot be mixed is that of the nearer one.
  static EnvironmentParameters Blend(const EnvironmentParameters& a, const EnvironmentParameters& b, float t);
};

}  // namespace scene
