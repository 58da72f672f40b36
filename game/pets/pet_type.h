#pragma once
// The kinds of pets. Saves hold the numbers.

#include "engine/data/enum.h"

namespace pets {

ENGINE_ENUM(PetType, None, Dog, Dino, Raccoon, Verity, Dragon);

}  // namespace pets
