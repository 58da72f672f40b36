#pragma once
// The places of the story, found by their ids.

#include <unordered_map>

#include "engine/scene/node.h"
#include "game/core/base/forward.h"

namespace story {

class MissionsPoints {
 public:
  explicit MissionsPoints(const engine::Node& container);  // all that carry a WorldIdBinder below it
  // Null when it has been destroyed. Throws ArgumentError when there has never been one.
  engine::Node* GetPoint(const core::WorldId* id) const;

 private:
  std::unordered_map<const core::WorldId*, engine::Ref<engine::Node>> _points;
};

}  // namespace story
