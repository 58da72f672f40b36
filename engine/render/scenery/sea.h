#pragma once
// The sea, as far as one can see, at the height of its node. Without an active one there is none.

#include <memory>
#include <optional>
#include <vector>

#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace engine {

// How far it is to the coast: gives the water its colours and its foam.
struct CoastMap {
  Rect area;                    // x and z
  int size = 0;                 // points along each side
  std::vector<float> distance;  // m, below 0 on land

  // On any thread. An outline (x and z) for each island, either way round.
  static CoastMap FromIslands(const std::vector<std::vector<Vec2>>& islands, Rect area, int size = 512);
  float At(Vec2 point) const;
};

class Sea : public Component {
 public:
  explicit Sea(CoastMap coast = {}) : coast(std::move(coast)) {}
  const CoastMap coast;

  void OnEnabled() override;
  void OnDisabled() override;
};

// Of the surface, where there is an active sea.
std::optional<float> SeaHeight();

}  // namespace engine
