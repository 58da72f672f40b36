/*
 * Makes the culling distances a loadable asset, ties its fields to their names in the data, and
 * reports layers that don't exist.
 */
#include "game/world/culling/auto_culling_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/base/tags_layers.h"
#include "game/core/time/worker_settings.h"

ENGINE_ASSET(world::AutoCullingManagerData);

namespace world {

void AutoCullingManagerData::Fields(engine::Archive& a) {
  a("cullingWorker", cullingWorker)("layerCullingDistances", layerCullingDistances)(
      "qualityDistancesMultipliers", qualityDistancesMultipliers);
}

void AutoCullingManagerData::Check(const std::function<void(std::string)>& report) const {
  for (const auto& [layer, distance] : layerCullingDistances) {
    // CullingHandler uses this index to address a camera's distances, so every layer named here
    // has to exist.
    if (core::TagsLayers::LayerIndex(layer) < 0)
      report("layerCullingDistances: there is no layer \"" + layer + "\".");
  }
}

}  // namespace world
