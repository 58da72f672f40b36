#pragma once

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace npc {

// Names a kind of unit. On a unit's root (its manager sees to that) it tells whoever holds only a collider or a seat
// what he has got: `node.GetInParents<UnitData>()`. In a spawn group it marks a spot where such a unit stands.
class UnitData : public engine::Component {
 public:
  explicit UnitData(core::UnitSettings* unit = nullptr) : settings(unit) {}
  core::UnitSettings* settings;
  core::UnitSettings* Settings() const { return settings; }
};

}  // namespace npc
