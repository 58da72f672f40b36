/*
 * Ties the three references of the effects settings to the names they are stored under; renaming
 * one here cuts it off from data already written.
 */
#include "game/scene/effects/effects_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/scene/damage/destruction_settings.h"

ENGINE_ASSET(scene::EffectsManagerData);

namespace scene {

void EffectsManagerData::Fields(engine::Archive& a) {
  a("effectsCollection", effectsCollection)("impactsCollection", impactsCollection)("effectEvent",
                                                                                    effectEvent);
}

}  // namespace scene
