#pragma once
// Where people, cars and boats can go: the city's ground, floors, walls and sea as triangles for the navigation mesh.

#include <memory>

#include "engine/nav/navigation.h"
#include "game/world/city/city.h"

namespace engine {
class NavSurface;
class Node;
}  // namespace engine

namespace world {

class ShapeStore;

// Everything that touches this area. Any thread.
engine::NavSource MakeNavSource(const City& city, ShapeStore& shapes, Area area);

// The things to use stand in the way too, but for those that move.
void AddThings(engine::NavSurface& ways, const engine::Node& things);

// Covers the whole map with navigation meshes for as long as the node lives. Every CityView does this.
engine::NavSurface& AddNavigation(engine::Node& node, std::shared_ptr<const City> city,
                                  std::shared_ptr<ShapeStore> shapes);

}  // namespace world
