/*
 * Passes the three pointers of the asset to the archive, each under a key spelled like its field.
 */
#include "game/core/effects_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues.h"
#include "game/core/destruction_settings.h"

ENGINE_ASSET(core::EffectsManagerData);

namespace core {

void EffectsManagerData::Fields(engine::Archive& a) {
  a("effectsCollection", effectsCollection)("impactsCollection", impactsCollection)("effectEvent",
                                                                                    effectEvent);
}

}  // namespace core
