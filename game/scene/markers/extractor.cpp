#include "game/scene/markers/extractor.h"

#include "game/core/catalogues/catalogues.h"
#include "game/scene/markers/world_id_binder.h"

namespace scene {

std::unordered_map<const core::WorldId*, engine::Node*> Extractor::GetWorldIdBindersTransforms(
    const engine::Node& container) {
  std::unordered_map<const core::WorldId*, engine::Node*> places;
  for (auto* binder : container.GetBelow<WorldIdBinder>(true)) {
    if (places.emplace(binder->worldId, &binder->GetNode()).second) continue;
    throw engine::ArgumentError("\"" + binder->GetNode().name + "\" has a world id that is taken: " +
                                (binder->worldId ? binder->worldId->Key() : "none"));
  }
  return places;
}

}  // namespace scene
