#pragma once

#include <unordered_map>

#include "engine/scene/node.h"
#include "game/core/forward.h"

namespace core {

class Extractor {
 public:
  // All named places below the container, also those that are switched off. Two of the same name are an
  // error.
  static std::unordered_map<const WorldId*, engine::Node*> GetWorldIdBindersTransforms(
      const engine::Node& container);
};

}  // namespace core
