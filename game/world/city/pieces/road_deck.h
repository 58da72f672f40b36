#pragma once
// The shapes of the free roads in an area: decks, markings, rails, and the piers and pylons of bridges.

#include "engine/model/mesh_builder.h"
#include "game/world/city/city_plan.h"

namespace world {

// What one drives on.
void AddRoadDecks(engine::MeshBuilder& builder, const CityPlan& plan, Area area);
// All else that is seen. Detail 0 is the finest.
void AddRoadFittings(engine::MeshBuilder& builder, const CityPlan& plan, Area area, int detail);
// What one bumps into of that, in world places.
std::vector<PartCollider> RoadColliders(const CityPlan& plan, Area area);

}  // namespace world
