/*
 * Plays splashes from a fixed ring of particle effects made in advance. Play takes the slots in
 * turn, even one that is still playing, and refills a lost or trimmed one. ObserveIdle notes since
 * when each has been idle, and TrimUnused destroys those idle for long enough.
 */
#include "game/scene/water/water_impact_splash_pool.h"

#include "engine/feedback/effect_ground.h"
#include "game/core/assets/instantiate.h"
#include "game/scene/water/water_splash_sound.h"

namespace scene {

using engine::ParticleSystem;

WaterImpactSplashPool::WaterImpactSplashPool(const engine::Template& source, int size) : _template(source) {
  for (int i = 0; i < size; ++i) _splashes.push_back(Make());
  RuntimePoolCleanup::Register(*this);
}

WaterImpactSplashPool::Splash WaterImpactSplashPool::Make() const {
  return {core::Instantiate<ParticleSystem>(_template)};
}

void WaterImpactSplashPool::Play(engine::Vec3 position, float scale, float strength) {
  // Without slots, as after Dispose, there is no sound either, and the modulo below would divide
  // by zero.
  if (_splashes.empty()) return;
  WaterSplashSound::Play(position, strength);
  Splash& splash = _splashes[_next];
  _next = (_next + 1) % _splashes.size();
  if (!splash.Root || splash.Root->GetNode().IsBeingDestroyed()) splash = Make();
  splash.IdleSince = kBusy;
  // The sound has been played by now; going on would divide by the zero scale.
  if (scale <= 0) return;

  engine::Node& node = splash.Root->GetNode();
  node.SetPose(position, {});
  node.SetLocalScale(engine::Vec3::One() * scale);
  // Drops fly by the root of the scale, so that they rise by the scale. The node's own scale speeds them up already.
  for (auto* system : node.GetBelow<ParticleSystem>(true)) system->speedMultiplier = std::sqrt(scale) / scale;
  engine::SetGround(node, ParticleSystem::Ground{position, engine::Vec3::Up()});
  splash.Root->Clear();
  splash.Root->Play();
}

void WaterImpactSplashPool::Dispose() {
  // The exchange empties the list first, so a later Play finds no slots.
  for (Splash& splash : std::exchange(_splashes, {})) {
    if (splash.Root) splash.Root->GetNode().Destroy();
  }
}

void WaterImpactSplashPool::ObserveIdle(float now) {
  for (Splash& splash : _splashes) {
    // The minimum keeps the earliest idle time, which needs kBusy to be later than any `now`.
    if (splash.Root) splash.IdleSince = splash.Root->IsAlive() ? kBusy : std::min(splash.IdleSince, now);
  }
}

int WaterImpactSplashPool::TrimUnused(float idleBefore) {
  int destroyed = 0;
  for (Splash& splash : _splashes) {
    if (!splash.Root || splash.Root->IsAlive() || splash.IdleSince > idleBefore) continue;
    splash.Root->GetNode().Destroy();
    // The empty slot stays in the ring, and Play fills it again at its turn.
    splash = {};
    ++destroyed;
  }
  return destroyed;
}

}  // namespace scene
