#include "game/state/saved_game/save_settings.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"

namespace state {

ENGINE_ASSET(state::SaveSettings);

void SaveSettings::Fields(engine::Archive& a) { a("defaultSpawnId", defaultSpawnId); }

void SaveSettings::Check(const std::function<void(std::string)>& report) const {
  if (!defaultSpawnId) report("defaultSpawnId must be set");
}

}  // namespace state
