#pragma once
// How police cars spread around a vehicle that has stopped, instead of queueing behind each other.

#include <optional>
#include <vector>

#include "engine/math/vec.h"

namespace engine {
class Node;
}

namespace wanted {

// The way to a place of its own for the car at `from`, past the quarry and its colleagues near by but never through them.
// Empty once it has stopped in such a place; none where there is no room.
std::optional<std::vector<engine::Vec3>> FindWayAround(const engine::Node& quarry, engine::Vec3 from,
                                                       bool hasStopped,
                                                       const std::vector<engine::Vec3>& colleagues);

}  // namespace wanted
