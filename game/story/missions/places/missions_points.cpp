#include "game/story/missions/places/missions_points.h"

#include "game/core/catalogues/catalogues.h"
#include "game/scene/markers/extractor.h"

namespace story {

MissionsPoints::MissionsPoints(const engine::Node& container) {
  for (auto [id, node] : scene::Extractor::GetWorldIdBindersTransforms(container)) _points[id] = node;
}

engine::Node* MissionsPoints::GetPoint(const core::WorldId* id) const {
  auto found = _points.find(id);
  if (found == _points.end())
    throw engine::ArgumentError("Invalid point " + std::to_string(id ? id->id : -1));
  return found->second.Get();
}

}  // namespace story
