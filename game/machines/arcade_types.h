#pragma once
// The games of the arcade cabinet.

#include "engine/data/enum.h"

namespace machines {

ENGINE_ENUM(ArcadeTypes, None, Snake, BrickBreaker, FlappyWing, Dino, Wheel);

}  // namespace machines
