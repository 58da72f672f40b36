#include "game/player/player_detector_manager_data.h"

#include "engine/data/archive.h"
#include "engine/math/vec.h"
#include "game/core/time/worker_settings.h"

ENGINE_ASSET(player::PlayerDetectionSettings);
ENGINE_ASSET(player::PlayerDetectorManagerData);

namespace player {

void PlayerDetectionSettings::Fields(engine::Archive& a) { a("distance", distance); }
void PlayerDetectorManagerData::Fields(engine::Archive& a) {
  a("defaultSettings", defaultSettings)("settings", settings)("detectionWorker", detectionWorker)(
      "hintDirectionWeight", hintDirectionWeight)("hintSwitchThreshold", hintSwitchThreshold);
}

float PlayerDetectorManagerData::HintDirectionWeight() const { return engine::Clamp01(hintDirectionWeight); }
float PlayerDetectorManagerData::HintSwitchThreshold() const { return engine::Clamp01(hintSwitchThreshold); }

}  // namespace player
