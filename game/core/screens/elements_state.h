#pragma once

#include <vector>

#include "engine/scene/node.h"

namespace core {

// Objects that are shown together, as the controls of one way of playing.
struct ElementsState {
  std::vector<engine::Ref<engine::Node>> group;
  // Of `all`, shows those of `state` and hides the rest.
  static void EnterState(const ElementsState& all, const ElementsState& state);
};

}  // namespace core
