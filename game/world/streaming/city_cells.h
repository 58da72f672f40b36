#pragma once
// The city as cells to stream. A loaded cell is its solids and the things that stand in it; how it looks is the
// CityView's business.

#include "game/world/streaming/world_cell.h"

namespace world {

class City;
class CityView;
class WorldSettings;

// From the plan alone, without making any shape.
WorldMap MapOf(const City& city, const WorldSettings& settings);
CellContent CityCellContent(CityView& view);

}  // namespace world
