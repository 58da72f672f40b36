#pragma once
// The ground of a piece of the city: asphalt with its markings, kerbs, pavements, lots, beach and hills. It joins its
// neighbours without a gap, and one collides with the same triangles that are drawn.

#include "engine/model/mesh.h"
#include "game/world/city/city_plan.h"

namespace engine {
class MeshBuilder;
}

namespace world {

// Detail 0 is the finest; 2 is for land that is seen from far away.
Mesh MakeGround(const CityPlan& plan, Area area, int detail);
// What one walks on: the same surfaces without markings.
Mesh MakeGroundCollider(const CityPlan& plan, Area area);
// The land alone in a few large squares, for the horizon.
void AddCoarseGround(engine::MeshBuilder& builder, const CityPlan& plan, Area area);

}  // namespace world
