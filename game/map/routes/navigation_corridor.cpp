#include "game/map/routes/navigation_corridor.h"

#include <algorithm>

#include "engine/scene/node.h"

namespace map {

using engine::Vec3;

bool NavigationCorridor::Touches(Vec3 from, Vec3 to) {
  engine::Bounds segment;
  segment.Add(from);
  segment.Add(to);
  return std::ranges::any_of(_corridors, [&](const NavigationCorridor* one) {
    return one->GetInfluenceBounds().Intersects(segment);
  });
}

Vec3 NavigationCorridor::Straighten(Vec3 point, float weight) {
  for (const NavigationCorridor* corridor : _corridors) point = corridor->Pull(point, weight);
  return point;
}

Vec3 NavigationCorridor::Pull(Vec3 point, float weight) const {
  Vec3 local = GetNode().ToLocal(point);
  if (std::fabs(local.y) > size.y / 2) return point;
  float pull = Fade(std::fabs(local.z) - size.z / 2, endBlend) *
               Fade(std::fabs(local.x) - size.x / 2, sideBlend) * weight;
  if (pull <= 0) return point;
  local.x *= 1 - pull;
  return GetNode().ToWorld(local);
}

engine::Bounds NavigationCorridor::GetInfluenceBounds() const {
  Vec3 half(size.x / 2 + sideBlend, size.y / 2, size.z / 2 + endBlend);
  engine::Bounds bounds;
  for (int i = 0; i < 8; ++i)
    bounds.Add(
        GetNode().ToWorld({i & 1 ? half.x : -half.x, i & 2 ? half.y : -half.y, i & 4 ? half.z : -half.z}));
  return bounds;
}

}  // namespace map
