#pragma once
// The look of a moment of the day: read from the picture's environment, mixed, and put back into it.

#include "game/core/day_night_cycle_manager_data.h"

namespace scene {

struct DayNightLook {
  // What is seen now; shadow modes, angle and period are left out.
  static core::EnvironmentParameters Capture();
  // All but the sun's direction. At 0 `from` is seen, at 1 `to`.
  static void Apply(const core::EnvironmentParameters& from, const core::EnvironmentParameters& to, float t);
  static void Apply(const core::EnvironmentParameters& look) { Apply(look, look, 1); }
  // Everything; what cannot be mixed is that of the nearer one.
  static core::EnvironmentParameters Blend(const core::EnvironmentParameters& a,
                                           const core::EnvironmentParameters& b, float t);
};

}  // namespace scene
