#pragma once
// What all things to use ask of the running city. Without one, as in a small test, these do nothing.

#include <string>

#include "engine/math/vec.h"
#include "game/core/base/enums.h"

namespace engine {
class Collider;
class Node;
}  // namespace engine

namespace world {

// What has come into a trigger: the collider's body, or its own node when it has none.
engine::Node& MoverOf(const engine::Collider& collider);
// The player on foot, or the vehicle that he drives.
bool IsMovingPlayer(const engine::Collider& collider);

void PlayEffect(core::EffectName effect, engine::Vec3 position);
// An advert that follows something which he has got for free.
void RequestGiftInterstitial(const std::string& placement);

}  // namespace world
