#pragma once
// Where people, cars and boats can go: the city's ground, floors, walls and sea as triangles for the navigation mesh.

#include <memory>

#include "engine/async/task.h"
#include "game/world/city/city.h"

namespace engine {
class NavSource;
}

namespace world {

// Everything in and a little around this area. Any thread.
std::shared_ptr<const engine::NavSource> MakeNavSource(const City& city, Area area);

// Builds the navigation mesh of this part of the city on worker threads.
engine::Task<> BuildNavigation(std::shared_ptr<const City> city, Area area);

}  // namespace world
