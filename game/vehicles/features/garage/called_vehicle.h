#pragma once

namespace npc {
class CarUnit;
}

namespace vehicles {

// A vehicle that the player has called always has the same colour, and can be found: a sign stands over it, and an
// icon on the map, until somebody drives it.
void ShowAsCalled(npc::CarUnit& unit);

}  // namespace vehicles
