#pragma once

#include "engine/math/vec.h"

namespace engine {
class Node;
class Scene;
}  // namespace engine

namespace vehicles {

// Spikes across the way, which runs along the place's z. A tyre that rolls over them begins to leak.
engine::Node& AddSpikeStrip(engine::Scene& scene, const engine::Pose& place, float width);

}  // namespace vehicles
