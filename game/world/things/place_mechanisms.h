#pragma once

#include "game/world/things/things_builder.h"

namespace world {

void PlaceDoor(ThingsBuilder& builder, const DoorData& data);

}  // namespace world
