#pragma once

#include <optional>

#include "engine/scene/node.h"
#include "game/core/catalogues/spawn_volume.h"
#include "game/npc/units/i_unit.h"

namespace npc {

// The box that a unit fills right now. It is measured from its root and so must be placed at the root's pose, not at
// the unit's own: a person walks away from his root.
inline std::optional<core::SpawnVolume> VolumeOf(const IUnit& unit) {
  const engine::Node* root = unit.GetGameObject();
  return root ? core::SpawnVolume::TryCreate(root, root->Position(), root->Rotation(), 0) : std::nullopt;
}

}  // namespace npc
