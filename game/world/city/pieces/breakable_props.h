#pragma once
// Props that break stand in the city as nodes of their own, for as long as their piece of it is shown.

#include <functional>

#include "game/world/city/pieces/city_cell.h"

namespace engine {
class Node;
}

namespace world {

// Throws ContentError when the prop names an unknown material.
engine::Node& MakeBreakable(const PlacedProp& prop, const Shape& shape, engine::Node& parent,
                            std::function<void()> onBroken);

}  // namespace world
