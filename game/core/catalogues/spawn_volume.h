#pragma once
// The turned box that a unit fills, measured from its solid colliders or, without any, from what is drawn of it.

#include <optional>
#include <vector>

#include "engine/async/task.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"

namespace engine {
struct Found;
}

namespace core {

struct SpawnVolume {
  engine::Vec3 Center, Extents;  // metres; half sizes along its own axes
  engine::Quat Rotation;

  // What `root` would fill at this pose, with `clearance` metres more all round. None when it has no size.
  static std::optional<SpawnVolume> TryCreate(const engine::Node* root, engine::Vec3 position,
                                              const engine::Quat& rotation, float clearance);
  // Of the unit's template, in its own space. UnitSettings::GetSpawnVolumeAsync remembers the answer.
  static engine::Task<std::optional<SpawnVolume>> LoadTemplateAsync(UnitSettings* settings);
  static engine::Task<std::optional<SpawnVolume>> LoadAsync(UnitSettings* settings, engine::Vec3 position,
                                                            engine::Quat rotation, float clearance);

  bool Overlaps(const SpawnVolume& other) const;
  SpawnVolume ExtendDown(float distance) const;
  std::vector<engine::Found> GetOverlaps() const;  // everything solid in it
};

}  // namespace core
