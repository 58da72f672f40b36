#pragma once
// The foam that goes with a swimmer on the surface.

#include <optional>

#include "game/scene/water/particle_emission_scaler.h"

namespace engine {
class Template;
}

namespace scene {

class SwimSplash {
 public:
  // It is made below the owner when it is first needed; without a template never.
  SwimSplash(engine::Node& owner, const engine::Template* source) : _owner(owner), _template(source) {}
  // Of the position, the height is the surface's.
  void Update(engine::Vec3 position, const engine::Quat& rotation, float intensity);
  void Stop();

 private:
  engine::Ref<engine::Node> _owner, _transform;
  const engine::Template* _template;
  std::optional<ParticleEmissionScaler> _emission;
};

}  // namespace scene
