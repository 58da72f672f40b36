/*
 * Makes the ambience settings loadable as a content asset.
 */
#include "game/core/ambience_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues.h"
#include "game/core/worker_settings.h"

ENGINE_ASSET(core::AmbienceManagerData);

namespace core {

void AmbienceManagerData::Fields(engine::Archive& a) {
  // The quoted names are the keys in the data, so renaming one means changing the data too.
  a("checkWorker", checkWorker)("defaultAmbience", defaultAmbience)("instantFadeSpeed", instantFadeSpeed);
}

}  // namespace core
