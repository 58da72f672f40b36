/*
 * Registers the map settings as an asset and pairs its six fields with the string keys an archive
 * knows them by; renaming a field leaves its key unchanged.
 */
#include "game/map/mini_map_manager_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(map::MiniMapManagerData);

namespace map {

void MiniMapManagerData::Fields(engine::Archive& a) {
  a("miniMapIconSizeMultiplier", miniMapIconSizeMultiplier)("fullMapIconSizeMultiplier",
                                                            fullMapIconSizeMultiplier)(
      "miniMapRenderFrameInterval", miniMapRenderFrameInterval)("defaultZoom", defaultZoom)(
      "mapOpenEvent", mapOpenEvent)("mapCloseEvent", mapCloseEvent);
}

}  // namespace map
