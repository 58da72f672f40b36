#pragma once
// What the builders of all kinds of vehicle hang on them.

#include <string>

#include "engine/math/vec.h"

namespace engine {
class AudioClip;
class AudioSource;
class Node;
class ParticleSystem;
}  // namespace engine

namespace vehicles {

// Heard from the node's place, so many metres far.
engine::AudioSource& AddSound(engine::Node& node, const engine::AudioClip* clip, bool loops,
                              float reach = 60);
// The effect of this key, on the node.
engine::ParticleSystem& AddParticles(engine::Node& node, const std::string& key);
// Of a solid box of this size, in kg m².
engine::Vec3 BoxInertia(engine::Vec3 size, float mass);

}  // namespace vehicles
