#pragma once
// The points from which the player looks at a property before buying it.

#include <vector>

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace state {

// A camera stands where this object is.
class OverviewCameraRig : public engine::Component {
 public:
  core::WordIDs title = core::kEmptyWord, text = core::kEmptyWord;  // the caption
};

class PropertyOverviewRig : public engine::Component {
 public:
  std::vector<engine::Ref<OverviewCameraRig>> cameras;  // at least one, in the order of the tour
  void Overview();                                      // begins the tour; nothing without a running city
};

}  // namespace state
