#include "game/scene/payments/coins_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/time/worker_settings.h"

ENGINE_ASSET(scene::CoinsManagerData);

namespace scene {

void CoinsManagerData::Fields(engine::Archive& a) {
  a("tokenTemplate", tokenTemplate)("coinTemplate", coinTemplate)(
      "coinExplosionSpawnRadius", coinExplosionSpawnRadius)("coinExplosionRadius", coinExplosionRadius)(
      "coinExplosionHeightModifier", coinExplosionHeightModifier)(
      "minCoinExplosionForce", minCoinExplosionForce)("maxCoinExplosionForce", maxCoinExplosionForce)(
      "rewardExplosionKaijuForceModifier", rewardExplosionKaijuForceModifier)(
      "coinReleaseDistance", coinReleaseDistance)("coinLifeTime", coinLifeTime)(
      "coinCheckerSettings", coinCheckerSettings)("CoinDenomination", CoinDenomination);
}

}  // namespace scene
