#include "game/minigames/jobs/collector/collector_activity_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/unit_settings.h"

ENGINE_ASSET(minigames::CollectorActivityData);

namespace minigames {

void CollectorActivityData::Fields(engine::Archive& a) {
  a("title", title)("description", description);
  a("collectibleIcon", collectibleIcon)("rewardIcon", rewardIcon)("winIcon", winIcon)("failIcon", failIcon);
  a("mapTemplate", mapTemplate)("collectibleTemplate", collectibleTemplate);
  a("obstacleTemplate", obstacleTemplate)("collectEffect", collectEffect)("vehicleTemplate", vehicleTemplate);
}

}  // namespace minigames
