#pragma once
// A flat lid that cannot be seen, and through which the sea cannot be seen either: it keeps a hull dry. It must lie
// within something solid, or there is a hole in the water.

#include <vector>

#include "engine/scene/component.h"

namespace engine {

class SeaMask : public Component {
 public:
  static constexpr size_t kMostCorners = 16;

  explicit SeaMask(std::vector<Vec2> outline) : outline(std::move(outline)) {}
  std::vector<Vec2> outline;  // convex, in the node's x and z

  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace engine
