#pragma once
// The room that drawn things take in the world. A skinned model counts as it stands at rest.

#include <vector>

#include "engine/math/vec.h"

namespace engine {

class MeshRenderer;
class Node;

// Empty without a model.
Bounds WorldBounds(const MeshRenderer& renderer);
// Of all renderers on this node and below it; empty when there is none.
Bounds WorldBoundsBelow(const Node& node, bool alsoInactive = false);
// The corners of all that is drawn on this node and below it, as its bones hold it now. Thousands.
std::vector<Vec3> CornersBelow(const Node& node);

}  // namespace engine
