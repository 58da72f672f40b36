#include "game/minigames/races/races_settings.h"

#include "engine/data/archive.h"

ENGINE_ASSET(minigames::RacesSettings);

namespace minigames {

void RacesSettings::Fields(engine::Archive&) {}

}  // namespace minigames
