#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace scene {

// What things cost and pay outside the shop. Delays in seconds, prices in money.
class PaycheckManagerData : public engine::Asset {
 public:
  float payDelay = 0.2f;
  float releasePayDelay = 2, healPayDelay = 2, vanishPayDelay = 4;
  int prisonMinConstantPrice = 50, prisonMaxPriceRange = 500;
  int hospitalMinConstantPrice = 100, hospitalMaxPriceRange = 200;
  int vehicleRepairSimplePrice = 100, vehicleRepairRarePrice = 200, vehicleRepairLegendaryPrice = 300;
  int vehicleNitroSimplePrice = 400;
  int stuntScorePerDollar = 120;
  int stuntMinimumPay = 1;
  void Fields(engine::Archive& a) override;
};

}  // namespace scene
