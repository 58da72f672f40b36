#pragma once
// The room that drawn things take in the world. A skinned model counts as it stands at rest.

#include "engine/math/vec.h"

namespace engine {

class MeshRenderer;
class Node;

// Empty without a model.
Bounds WorldBounds(const MeshRenderer& renderer);
// Of all renderers on this node and below it; empty when there is none.
Bounds WorldBoundsBelow(const Node& node, bool alsoInactive = false);

}  // namespace engine
