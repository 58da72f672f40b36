#pragma once

#include <optional>

#include "engine/async/task.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"

namespace core {

// Not built yet: how much room a unit needs where it appears; no unit has a model to measure.
struct SpawnVolume {
  engine::Vec3 Center, Extents;  // metres, of the unit's own space
  engine::Quat Rotation;
  static engine::Task<std::optional<SpawnVolume>> LoadTemplateAsync(UnitSettings*) {
    return engine::Task<std::optional<SpawnVolume>>::Done(std::nullopt);
  }
};

}  // namespace core
