#include "engine/feedback/effect_ground.h"

#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/render/scenery/sea.h"
#include "engine/scene/node.h"

namespace engine {

using Ground = ParticleSystem::Ground;

namespace {

constexpr float kAbove = 0.5f, kReach = 5;  // m

std::optional<Ground> FindSolid(Vec3 from, float reach) {
  constexpr float kKerb = 0.1f;  // m
  Hit hits[8];
  const int count = ThePhysics().RaycastAll(from, -Vec3::Up(), reach, kAllLayers, hits);
  for (const Hit& hit : std::span(hits, size_t(count))) {
    if (!hit.body && hit.normal.y > 0.7f) return Ground{hit.point + hit.normal * kKerb, hit.normal};
  }
  return std::nullopt;
}

// Whatever lies over it.
std::optional<Ground> FindSea(Vec3 position) {
  const std::optional<float> sea = SeaHeight();
  if (!sea || std::fabs(position.y - *sea) > kReach) return std::nullopt;
  return Ground{{position.x, *sea, position.z}, Vec3::Up()};
}

}  // namespace

std::optional<Ground> FindGround(Vec3 position) {
  const std::optional<Ground> solid = FindSolid(position + Vec3::Up() * kAbove, kAbove + kReach),
                              sea = FindSea(position);
  const bool isSea = sea && sea->point.y < position.y + kAbove && !(solid && solid->point.y > sea->point.y);
  return isSea ? sea : solid;
}

std::optional<Ground> FindWater(Vec3 position) {
  const std::optional<Ground> sea = FindSea(position);
  if (!sea) return std::nullopt;
  const float above = position.y - sea->point.y, open = above > 0 ? above + kAbove : kReach;
  return FindSolid(sea->point + Vec3::Up() * open, open) ? std::nullopt : sea;
}

void SetGround(Node& effect, const std::optional<Ground>& ground) {
  for (ParticleSystem* system : effect.GetBelow<ParticleSystem>(true)) system->ground = ground;
}

}  // namespace engine
