/*
 * Makes the list of atlases loadable as a content asset, under the key "atlases".
 */
#include "game/core/assets/atlas_service_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(core::AtlasServiceData);

namespace core {

void AtlasServiceData::Fields(engine::Archive& a) { a("atlases", atlases); }

}  // namespace core
