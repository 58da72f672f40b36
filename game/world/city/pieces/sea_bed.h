#pragma once

#include "game/world/city/pieces/city_cell.h"

namespace world {

// Scatters weed, corals, stones and starfish over what lies deep enough in the area. They are only looked at.
void AddSeaBed(CellDetail& cell, const Terrain& terrain, Area area);

}  // namespace world
