#pragma once
// The parts of landmarks that go round, and the wall that one climbs. What carries them stands in the city like a house.

#include "game/world/city/city_plan.h"

namespace engine {
class Node;
}

namespace world {

// Nothing for a building that has none.
void AddTurningPart(engine::Node& parent, const PlacedBuilding& building);

}  // namespace world
