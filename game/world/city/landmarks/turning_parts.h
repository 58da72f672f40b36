#pragma once
// The parts of landmarks that go round, and the wall that one climbs. What carries them stands in the city like a house.

#include "game/world/city/city_plan.h"

namespace engine {
class Node;
}

namespace world {

// Nothing for a building that has none.
void AddTurningPart(engine::Node& parent, const PlacedBuilding& building);

// What the sea rocks is no part of the city's still pieces.
bool IsAfloat(const PlacedProp& prop);
void AddAfloat(engine::Node& parent, const PlacedProp& prop);

}  // namespace world
