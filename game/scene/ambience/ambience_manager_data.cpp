#include "game/scene/ambience/ambience_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/time/worker_settings.h"

ENGINE_ASSET(scene::AmbienceManagerData);

namespace scene {

void AmbienceManagerData::Fields(engine::Archive& a) {
  a("checkWorker", checkWorker)("defaultAmbience", defaultAmbience)("instantFadeSpeed", instantFadeSpeed);
}

}  // namespace scene
