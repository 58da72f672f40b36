/*
 * Maps each world id below a container to its node, and throws when two binders share an id.
 */
#include "game/core/extractor.h"

#include "game/core/catalogues.h"
#include "game/scene/world_id_binder.h"

namespace core {

std::unordered_map<const WorldId*, engine::Node*> Extractor::GetWorldIdBindersTransforms(
    const engine::Node& container) {
  std::unordered_map<const WorldId*, engine::Node*> places;
  for (auto* binder : container.GetBelow<scene::WorldIdBinder>(true)) {
    // A null id is a key too: one binder without an id passes, a second one throws.
    if (places.emplace(binder->worldId, &binder->GetNode()).second) continue;
    throw engine::ArgumentError("\"" + binder->GetNode().name + "\" has a world id that is taken: " +
                                (binder->worldId ? binder->worldId->Key() : "none"));
  }
  return places;
}

}  // namespace core
