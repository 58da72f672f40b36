#include "engine/feedback/effect_ground.h"

#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/scene/node.h"

namespace engine {

std::optional<ParticleSystem::Ground> FindGround(Vec3 position) {
  constexpr float kAbove = 0.5f, kReach = 5, kKerb = 0.1f;  // m
  Hit hits[8];
  const int count =
      ThePhysics().RaycastAll(position + Vec3::Up() * kAbove, -Vec3::Up(), kAbove + kReach, kAllLayers, hits);
  for (const Hit& hit : std::span(hits, size_t(count))) {
    if (!hit.body && hit.normal.y > 0.7f)
      return ParticleSystem::Ground{hit.point + hit.normal * kKerb, hit.normal};
  }
  return std::nullopt;
}

void SetGround(Node& effect, const std::optional<ParticleSystem::Ground>& ground) {
  for (ParticleSystem* system : effect.GetBelow<ParticleSystem>(true)) system->ground = ground;
}

}  // namespace engine
