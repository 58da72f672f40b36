#pragma once
// Sounds once, by its key in content/sounds.

#include <string>

#include "engine/math/vec.h"

namespace core {

void PlaySound(const std::string& clip, float volume = 1);                     // the same everywhere
void PlaySoundAt(const std::string& clip, engine::Vec3 at, float volume = 1);  // from a place of the world

}  // namespace core
