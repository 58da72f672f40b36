#pragma once
// A driver who cannot get on turns round in the street where there is room for it: between kerbs, parked cars, and
// those who wait before and behind him.

#include <span>
#include <vector>

#include "engine/math/vec.h"

namespace vehicles {
class TrafficCarDriverBrain;
}

namespace npc {

// His way from where he stands into this lane, which leads back along the street. Empty when he cannot take it. Only for
// a driver in traffic.
std::vector<engine::Vec3> FindTurnRound(const vehicles::TrafficCarDriverBrain& driver,
                                        std::span<const engine::Vec3> lane);

}  // namespace npc
