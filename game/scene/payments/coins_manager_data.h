#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace scene {

// Coins and tokens that lie in the world or burst out of something.
class CoinsManagerData : public engine::Asset {
 public:
  core::TemplateReference tokenTemplate, coinTemplate;
  float coinExplosionSpawnRadius = 0;  // metres
  float coinExplosionRadius = 0;       // metres
  float coinExplosionHeightModifier = 0;
  float minCoinExplosionForce = 0, maxCoinExplosionForce = 0;
  float rewardExplosionKaijuForceModifier = 0;
  float coinReleaseDistance = 0;  // metres from the player
  float coinLifeTime = 0;         // seconds
  core::WorkerSettings* coinCheckerSettings = nullptr;
  int CoinDenomination = 25;  // money in one coin
  void Fields(engine::Archive& a) override;
};

}  // namespace scene
