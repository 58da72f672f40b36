/*
 * Ties the coin settings to their names in the content. The names are matched as text, so renaming
 * one here means renaming it in the content too; CoinDenomination, unlike the others, begins with
 * a capital.
 */
#include "game/core/coins_manager_data.h"

#include "engine/data/archive.h"
#include "game/core/worker_settings.h"

ENGINE_ASSET(core::CoinsManagerData);

namespace core {

void CoinsManagerData::Fields(engine::Archive& a) {
  a("tokenTemplate", tokenTemplate)("coinTemplate", coinTemplate)(
      "coinExplosionSpawnRadius", coinExplosionSpawnRadius)("coinExplosionRadius", coinExplosionRadius)(
      "coinExplosionHeightModifier", coinExplosionHeightModifier)(
      "minCoinExplosionForce", minCoinExplosionForce)("maxCoinExplosionForce", maxCoinExplosionForce)(
      "rewardExplosionKaijuForceModifier", rewardExplosionKaijuForceModifier)(
      "coinReleaseDistance", coinReleaseDistance)("coinLifeTime", coinLifeTime)(
      "coinCheckerSettings", coinCheckerSettings)("CoinDenomination", CoinDenomination);
}

}  // namespace core
