#pragma once
// How the two maps look.

#include <memory>

namespace engine {
class Node;
}  // namespace engine
namespace world {
class City;
}  // namespace world

namespace map {

class RadarMapController;

// The full map goes below the node. The mini map hangs there too, until the display gives it its place.
RadarMapController& BuildRadarScreen(engine::Node& node, std::shared_ptr<const world::City> city);

}  // namespace map
