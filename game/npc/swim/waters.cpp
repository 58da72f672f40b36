/*
 * Answers questions about places by searching the navigation mesh and casting rays, and finds a
 * swimmer a way out. Waters keeps two area masks, and where both land and water are near, land
 * wins. ShoreSearch keeps its place between frames: it asks Waters for ground in one direction
 * after another and takes the first that IsReachableShore accepts.
 */
#include "game/npc/swim/waters.h"

#include "engine/engine.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/water/water_level.h"

namespace npc {

using engine::Vec3;

// Ground is whatever is neither water nor deck, so a new area counts as ground until it is named
// here.
Waters::Waters(const NpcAiSwimSettings& settings, int agentType, engine::LayerMask floorLayers)
    : _settings(settings),
      _agentType(agentType),
      _groundAreas(~engine::TheNavigation().MaskOf({"Water", "Deck"})),
      _waterAreas(engine::TheNavigation().MaskOf({"Water"})),
      _floorLayers(floorLayers) {}

float Waters::Surface() { return scene::WaterLevel::SurfaceHeight(); }

std::optional<Vec3> Waters::NearestGround(Vec3 point, float within) const {
  engine::NavHit found;
  if (!engine::TheNavigation().FindNearest(point, within, _agentType, _groundAreas, &found))
    return std::nullopt;
  return found.position;
}

bool Waters::HasWaterNear(Vec3 point, float within) const {
  return engine::TheNavigation().FindNearest(point, within, _agentType, _waterAreas);
}

bool Waters::IsOnWater(Vec3 point) const {
  return !NearestGround(point, _settings.waterProbeDistance) &&
         HasWaterNear(point, _settings.waterProbeDistance);
}

bool Waters::IsOverWater(Vec3 point) const {
  // Only the water is sought at surface height. A man standing 2 m up in a boat is still over it,
  // while ground is sought where he is.
  return !NearestGround(point, _settings.waterProbeDistance) &&
         HasWaterNear({point.x, Surface(), point.z}, _settings.waterProbeDistance);
}

std::optional<float> Waters::FloorHeight(Vec3 point, float lowest) const {
  // The ray starts above both the point and the surface, so it also works for a diver. With the
  // surface at -0.7, a point at -1.7 and `lowest` at -1.2 it starts at 0.3 and is 1.5 m long.
  point.y = std::max(point.y, Surface()) + 1;
  engine::Hit hit;
  if (!engine::ThePhysics().Raycast(point, -Vec3::Up(), point.y - lowest, _floorLayers, &hit))
    return std::nullopt;
  return hit.point.y;
}

bool Waters::HasSolidBelow(Vec3 point, float distance) const {
  return engine::ThePhysics().Raycast(point, -Vec3::Up(), distance,
                                      _floorLayers | engine::LayerMask(core::TagsLayers::GetVehiclesLayer()));
}

bool Waters::IsReachableShore(Vec3 shore, Vec3 from, float highestClimb) const {
  if (shore.y - Surface() > highestClimb) return false;
  Vec3 inland = shore + (shore - from).Flat().Normalized() * _settings.shoreInlandDistance;
  // Half the distance, so that the ground found cannot be the shore point itself. A ledge that
  // leads nowhere fails here or on the path.
  std::optional<Vec3> ground = NearestGround(inland, _settings.shoreInlandDistance / 2);
  return ground && engine::TheNavigation().FindPath(shore, *ground, _agentType, _groundAreas, _shorePath) ==
                       engine::PathState::Complete;
}

void ShoreSearch::Continue(const Waters& waters, const NpcAiSwimSettings& settings, Vec3 from, float delta) {
  constexpr int kProbesPerFrame = 8;
  // A shore once found is kept until Restart.
  if (_shore || (_pause -= delta) > 0) return;
  for (int i = 0; i < kProbesPerFrame; ++i) {
    int probe = _probe++;
    std::optional<Vec3> ground;
    if (probe == 0) {
      ground = waters.NearestGround(from, settings.shoreSearchRadius);
    } else {
      // With 8 directions and a step of 5 m, probes 1 to 8 lie at 5 m and 9 to 16 at 10 m. The
      // angle below just runs on past a full turn.
      float radius = float((probe - 1) / settings.shoreSearchDirections + 1) * settings.shoreSearchStep;
      if (radius > settings.shoreSearchRadius) {
        // All rings are done; after the pause it begins again from wherever he has drifted to.
        _probe = 0, _pause = settings.shoreResampleInterval;
        return;
      }
      float angle = 2 * engine::kPi * float(probe - 1) / float(settings.shoreSearchDirections);
      ground = waters.NearestGround(from + Vec3(std::cos(angle), 0, std::sin(angle)) * radius,
                                    settings.shoreSearchStep);
    }
    if (!ground) continue;
    if (waters.IsReachableShore(*ground, from, settings.shoreMaxClimbOutHeight)) _shore = ground;
    return;  // one path a frame
  }
}

}  // namespace npc
