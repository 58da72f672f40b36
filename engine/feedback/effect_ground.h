#pragma once
// Tells effects where the ground lies, so that clouds meet it softly and rings lie on it.

#include "engine/render/particles.h"

namespace engine {

// What stands still below the place, or the sea, if it is near.
std::optional<ParticleSystem::Ground> FindGround(Vec3 position);
// The sea's surface above or below the place, if it is near and open.
std::optional<ParticleSystem::Ground> FindWater(Vec3 position);

// For all particle systems at and below the node.
void SetGround(Node& effect, const std::optional<ParticleSystem::Ground>& ground);

}  // namespace engine
