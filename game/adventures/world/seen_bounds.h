#pragma once

#include "engine/math/vec.h"

namespace engine {
class Node;
}

namespace adventures {

// In the world, of all models that show on the node and below it; particles don't count.
engine::Bounds SeenBounds(const engine::Node& node);

}  // namespace adventures
