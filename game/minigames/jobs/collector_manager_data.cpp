#include "game/minigames/jobs/collector_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/time/worker_settings.h"

ENGINE_ASSET(minigames::CollectorManagerData);

namespace minigames {

void CollectorManagerData::Fields(engine::Archive& a) {
  CollectorRemoteConfig::Fields(a);
  a("worker", worker);
}
void CollectorRemoteConfig::Fields(engine::Archive& a) {
  a("sessionDurationSeconds", sessionDurationSeconds)("obstaclesPerCollectibleCount",
                                                      obstaclesPerCollectibleCount)(
      "collectiblesParallelCount", collectiblesParallelCount)("collectiblesMaxCount", collectiblesMaxCount)(
      "bonusTimePerCollectible", bonusTimePerCollectible)("rewardXpMin", rewardXpMin)(
      "rewardXpMax", rewardXpMax)("rewardMoneyMin", rewardMoneyMin)("rewardMoneyMax", rewardMoneyMax)(
      "distanceToPlayerMin", distanceToPlayerMin)("distanceToPlayerMax", distanceToPlayerMax)(
      "obstacleMinRadius", obstacleMinRadius)("obstacleMaxRadius", obstacleMaxRadius);
}

}  // namespace minigames
