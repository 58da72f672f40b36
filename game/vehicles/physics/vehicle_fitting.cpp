/*
 * Helpers that add sounds and particle effects to a node and work out a box's inertia. Content
 * that is looked up by key must exist, or building stops with a ContentError.
 */
#include "game/vehicles/physics/vehicle_fitting.h"

#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/particles.h"
#include "engine/scene/node.h"

namespace vehicles {

using engine::Vec3;

namespace {

template <class T>
T& Needed(const std::string& key) {
  if (T* found = engine::TheContent().Find<T>(key)) return *found;
  throw engine::ContentError("A vehicle needs \"" + key + "\", which is missing.");
}

}  // namespace

engine::AudioSource& AddSound(engine::Node& node, const engine::AudioClip* clip, bool loops, float reach) {
  auto& source = node.AddComponent<engine::AudioSource>(clip, loops);
  source.group = &Needed<engine::MixerGroup>("mixer/vehicles");
  source.spatialBlend = 1;
  // A reach of 60 gives 5 and is raised to 7; a reach of 120 gives 10.
  source.minDistance = std::max(7.0f, reach / 12);  // as far as the camera behind it
  source.maxDistance = reach;
  return source;
}

engine::ParticleSystem& AddParticles(engine::Node& node, const std::string& key) {
  Needed<engine::Template>(key).build(node);
  return node.Require<engine::ParticleSystem>();
}

Vec3 BoxInertia(Vec3 size, float mass) {
  Vec3 square = size * size;
  // Each axis takes the two other sides: 2 by 1 by 4 m at 1200 kg gives 1700, 2000 and 500.
  return Vec3(square.y + square.z, square.x + square.z, square.x + square.y) * (mass / 12);
}

}  // namespace vehicles
