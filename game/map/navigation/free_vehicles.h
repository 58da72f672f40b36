#pragma once
// Vehicles that he may drive off with: his own, others that nobody sits in, and those that will stand at their places
// when he comes.

#include <vector>

#include "game/core/base/enums.h"
#include "game/map/navigation/sought_targets.h"

namespace world {
class City;
}

namespace map {

// On wheels, and for no job: with those he would be at work.
std::vector<SoughtTargets::Place> FindFreeCars();
// Those that such work begins with.
std::vector<SoughtTargets::Place> FindJobVehicles(core::MiniGameType job, const world::City& city);
// Those with a badge, for which he may watch an advert.
std::vector<SoughtTargets::Place> FindVehiclesOnOffer();

}  // namespace map
