#include "game/minigames/jobs/collector/collector_activity_data.h"

#include "engine/data/named_content.h"
#include "game/core/catalogues/unit_settings.h"

ENGINE_ASSET(minigames::CollectorActivityData);

namespace minigames {

void CollectorActivityData::Fields(engine::Archive& a) {
  a("title", title)("description", description);
  a("collectibleIcon", collectibleIcon)("rewardIcon", rewardIcon)("winIcon", winIcon)("failIcon", failIcon);
  engine::NameContent(a, "mapTemplate", mapTemplate);
  engine::NameContent(a, "collectibleTemplate", collectibleTemplate);
  engine::NameContent(a, "obstacleTemplate", obstacleTemplate);
  a("collectEffect", collectEffect)("vehicleTemplate", vehicleTemplate);
}

}  // namespace minigames
