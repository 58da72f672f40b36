#pragma once
// The games of the arcade cabinet.

#include "engine/data/enum.h"

namespace machines {

ENGINE_ENUM(ArcadeTypes, None, Snake, BrickBreaker, FlappyWing, Dino, Wheel);

// What a sector of the wheel gives: the next prize, money or tokens.
ENGINE_ENUM(WheelSectionType, Content, Soft, Memcoins);

}  // namespace machines
