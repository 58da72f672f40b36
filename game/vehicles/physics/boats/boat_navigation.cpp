#include "game/vehicles/physics/boats/boat_navigation.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/water/water_level.h"

namespace vehicles {

using engine::TheNavigation;
using engine::Vec3;
using scene::WaterLevel;

namespace {

constexpr const char* kAgentName = "Boat";
constexpr float kOpenWaterProbeHeight = 60;  // m above the water level
constexpr float kLandAboveWaterLine = 1.5f;  // m
constexpr int kRandomPointAttempts = 8;
constexpr int kNearWaterProbeDirections = 8;
constexpr float kNearWaterProbeStep = 10;  // m

bool IsOpenWater(Vec3 point) {
  if (!WaterLevel::IsKnown()) return true;
  engine::Hit ground;
  const Vec3 above(point.x, WaterLevel::Height() + kOpenWaterProbeHeight, point.z);
  return !engine::ThePhysics().Raycast(above, -Vec3::Up(), kOpenWaterProbeHeight,
                                       engine::LayerMask(core::TagsLayers::GetGroundLayers()), &ground) ||
         ground.point.y < WaterLevel::Height() + kLandAboveWaterLine;
}

}  // namespace

bool BoatNavigation::HasAgentType() {
  if (_agentTypeId) return true;
  if (int found = TheNavigation().FindAgentType(kAgentName); found >= 0) _agentTypeId = found;
  return _agentTypeId.has_value();
}

bool BoatNavigation::TrySample(Vec3 point, float maxDistance, Vec3& result) {
  result = point;
  if (!HasAgentType()) return false;
  if (WaterLevel::IsKnown()) point.y = WaterLevel::SurfaceHeight();
  engine::NavHit hit;
  if (!TheNavigation().FindNearest(point, maxDistance, *_agentTypeId, engine::kAllAreas, &hit)) return false;
  if (!IsOpenWater(hit.position)) return false;
  result = hit.position;
  return true;
}

bool BoatNavigation::IsNearOpenWater(Vec3 center, float radius) {
  Vec3 found;
  return TryFindNearbyOpenWater(center, radius, found);
}

bool BoatNavigation::TryFindNearbyOpenWater(Vec3 center, float radius, Vec3& result) {
  if (TrySample(center, kNearWaterProbeStep, result)) return true;
  for (float ring = kNearWaterProbeStep; ring <= radius; ring += kNearWaterProbeStep) {
    for (int i = 0; i < kNearWaterProbeDirections; ++i) {
      const float angle = 2 * engine::kPi * float(i) / kNearWaterProbeDirections;
      if (TrySample(center + Vec3(std::cos(angle), 0, std::sin(angle)) * ring, kNearWaterProbeStep, result))
        return true;
    }
  }
  result = center;
  return false;
}

bool BoatNavigation::TryGetRandomPoint(Vec3 center, float minDistance, float maxDistance,
                                       float sampleDistance, Vec3& result) {
  for (int attempt = 0; attempt < kRandomPointAttempts; ++attempt) {
    const engine::Vec2 way = engine::TheRandom().InsideCircle().Normalized();
    const float distance = engine::TheRandom().Range(minDistance, maxDistance);
    if (TrySample(center + Vec3(way.x, 0, way.y) * distance, sampleDistance, result)) return true;
  }
  result = center;
  return false;
}

std::vector<Vec3> BoatNavigation::CreatePath(Vec3 from, Vec3 to, float sampleDistance) {
  Vec3 start, end;
  if (!TrySample(from, sampleDistance, start) || !TrySample(to, sampleDistance, end)) return {};
  std::vector<Vec3> corners;
  if (TheNavigation().FindPath(start, end, *_agentTypeId, engine::kAllAreas, corners) ==
      engine::PathState::None)
    return {};
  return corners;
}

}  // namespace vehicles
