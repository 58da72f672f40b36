#pragma once

#include <unordered_map>

#include "engine/scene/node.h"
#include "game/core/base/forward.h"

namespace scene {

class Extractor {
 public:
  // All named places below the container, also those that are switched off. Two of the same name are an
  // error.
  static std::unordered_map<const core::WorldId*, engine::Node*> GetWorldIdBindersTransforms(
      const engine::Node& container);
};

}  // namespace scene
