/*
 * Registers the map settings as an asset and names their fields for the archive.
 */
#include "game/core/mini_map_manager_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(core::MiniMapManagerData);

namespace core {

// A field added to the class reaches the archive only when it is listed here too.
void MiniMapManagerData::Fields(engine::Archive& a) {
  a("miniMapIconSizeMultiplier", miniMapIconSizeMultiplier)("fullMapIconSizeMultiplier",
                                                            fullMapIconSizeMultiplier)(
      "miniMapRenderFrameInterval", miniMapRenderFrameInterval)("defaultZoom", defaultZoom)(
      "mapOpenEvent", mapOpenEvent)("mapCloseEvent", mapCloseEvent);
}

}  // namespace core
