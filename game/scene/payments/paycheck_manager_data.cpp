#include "game/scene/payments/paycheck_manager_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(scene::PaycheckManagerData);

namespace scene {

void PaycheckManagerData::Fields(engine::Archive& a) {
  a("payDelay", payDelay)("releasePayDelay", releasePayDelay)("healPayDelay", healPayDelay)(
      "vanishPayDelay", vanishPayDelay)("prisonMinConstantPrice", prisonMinConstantPrice)(
      "prisonMaxPriceRange", prisonMaxPriceRange)("hospitalMinConstantPrice", hospitalMinConstantPrice)(
      "hospitalMaxPriceRange", hospitalMaxPriceRange)("vehicleRepairSimplePrice", vehicleRepairSimplePrice)(
      "vehicleRepairRarePrice", vehicleRepairRarePrice)("vehicleRepairLegendaryPrice",
                                                        vehicleRepairLegendaryPrice)(
      "vehicleNitroSimplePrice", vehicleNitroSimplePrice)("stuntScorePerDollar", stuntScorePerDollar)(
      "stuntMinimumPay", stuntMinimumPay);
}

}  // namespace scene
