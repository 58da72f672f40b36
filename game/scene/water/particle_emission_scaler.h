#pragma once

#include <vector>

#include "engine/render/particles.h"
#include "engine/scene/node.h"

namespace scene {

// Turns all particle systems at and below a node up and down together.
class ParticleEmissionScaler {
 public:
  explicit ParticleEmissionScaler(const engine::Node& root) {
    for (auto* system : root.GetBelow<engine::ParticleSystem>(true))
      _systems.push_back({system, system->emissionMultiplier});
  }
  void SetIntensity(float factor) {
    for (auto& [system, baseRate] : _systems) {
      if (system) system->emissionMultiplier = baseRate * factor;
    }
  }

 private:
  struct Scaled {
    engine::Ref<engine::ParticleSystem> system;
    float baseRate;
  };
  std::vector<Scaled> _systems;
};

}  // namespace scene
