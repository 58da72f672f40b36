#pragma once

namespace npc {
class CarUnit;
}

namespace vehicles {

// What is put into the world for the player has the colour of its picture until it is released.
void PaintAsHis(npc::CarUnit& unit);

// One that he has called can be found: a sign stands over it, and an icon on the map, until somebody drives or wrecks it.
void ShowAsCalled(npc::CarUnit& unit);

}  // namespace vehicles
