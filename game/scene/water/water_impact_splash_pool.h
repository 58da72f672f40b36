#pragma once
// Splashes of things that hit the water: a fixed number, played in turn.

#include <limits>
#include <vector>

#include "engine/math/vec.h"
#include "game/scene/objects/runtime_pool_cleanup.h"

namespace engine {
class ParticleSystem;
class Template;
}  // namespace engine

namespace scene {

class WaterImpactSplashPool : public engine::Tracked, public IIdlePool {
 public:
  // The template's root carries a particle system.
  WaterImpactSplashPool(const engine::Template& source, int size);
  // The strength, 0 to 1, is that of the sound.
  void Play(engine::Vec3 position, float scale, float strength);
  void Dispose();

  void ObserveIdle(float now) override;
  int TrimUnused(float idleBefore) override;

 private:
  static constexpr float kBusy = std::numeric_limits<float>::infinity();
  struct Splash {
    engine::Ref<engine::ParticleSystem> Root;
    float IdleSince = kBusy;
  };
  Splash Make() const;

  const engine::Template& _template;
  std::vector<Splash> _splashes;  // none once it is disposed
  size_t _next = 0;
};

}  // namespace scene
