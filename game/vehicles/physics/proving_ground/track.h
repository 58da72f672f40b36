#pragma once
// Ground to try vehicles on. It is made of triangles, as that of the city: a box would hide faults at their edges.

#include <cstdint>

#include "engine/math/vec.h"

namespace engine {
class Node;
class Scene;
}  // namespace engine

namespace vehicles::track {

// Level ground over an area in x and z, chequered so that speed can be seen.
engine::Node& AddPlain(engine::Scene& scene, engine::Rect area, uint32_t color, float height = 0);
// The middle of its near edge stands at the place. It is level on top, or rises along its z.
engine::Node& AddSlab(engine::Scene& scene, const engine::Pose& place, engine::Vec3 size, bool rises,
                      uint32_t color);

}  // namespace vehicles::track
