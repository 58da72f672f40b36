#include "game/adventures/world/biome_root.h"

#include <limits>

#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "game/core/diagnostics/crash_logger.h"

namespace adventures {

using engine::Vec3;

bool BiomeRoot::Contains(Vec3 position) const {
  return Border && (Border->ClosestPoint(position) - position).SqrLength() < 1e-10f;
}

float BiomeRoot::DistanceToBorder(Vec3 position) const {
  return Border ? Vec3::Distance(Border->ClosestPoint(position), position) : 0;
}

float BiomeRoot::DistanceToEnvironment(Vec3 position) const {
  auto outside = [](float low, float at, float high) { return std::max({low - at, 0.0f, at - high}); };
  const engine::Bounds& area = EnvironmentBounds;
  return engine::Vec2(outside(area.min.x, position.x, area.max.x),
                      outside(area.min.z, position.z, area.max.z))
      .Length();
}

float BiomeRoot::DistanceToArena(Vec3 position) const {
  if (!std::exchange(_hasArenaParts, true) && Arena) {
    for (engine::Collider* part : Arena->GetBelow<engine::Collider>(true)) _arenaParts.emplace_back(part);
  }
  float nearest = std::numeric_limits<float>::infinity();
  for (const auto& part : _arenaParts) {
    if (part) nearest = std::min(nearest, Vec3::Distance(part->ClosestPoint(position), position));
  }
  return nearest;
}

engine::Node* BiomeRoot::GetPoint(const std::string& id) const {
  if (!std::exchange(_hasPoints, true)) {
    for (BiomePoint* point : GetNode().GetBelow<BiomePoint>(true)) {
      if (!_points.try_emplace(point->Id, point).second)
        core::CrashLogger::LogError("Biome '" + GetNode().name + "' has two points with id '" + point->Id +
                                    "'.");
    }
  }
  auto found = _points.find(id);
  if (found != _points.end() && found->second) return &found->second->GetNode();
  core::CrashLogger::LogError("Biome '" + GetNode().name + "' has no point '" + id + "'.");
  return nullptr;
}

}  // namespace adventures
