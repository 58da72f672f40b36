#pragma once
// Put it on a part of the display at an edge of the screen: the compass's markers and what people say stop beside it
// and do not slide under it.

#include <vector>

#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace core {

bool IsSeen(const engine::Node* node);  // neither faded out nor on a canvas that is switched off

class KeepsMarkersOff : public engine::Component {
 public:
  // Of all that are seen, in the screen's pixels.
  static std::vector<engine::Rect> Places();
  void OnEnabled() override { _active.push_back(this); }
  void OnDisabled() override { std::erase(_active, this); }

 private:
  static inline std::vector<KeepsMarkersOff*> _active;
};

}  // namespace core
