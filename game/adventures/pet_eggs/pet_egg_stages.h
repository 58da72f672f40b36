#pragma once

#include <functional>

#include "engine/data/enum.h"

namespace adventures {

struct PetEggSettings;

// What is told of an egg's way.
ENGINE_ENUM(PetEggStage, QuestOpened, Discovered, PickedUp, Delivered, Ready, Hatched, GpsClicked);
using PetEggReporter = std::function<void(PetEggStage, const PetEggSettings&)>;

}  // namespace adventures
