/*
 * Registers the tuning values of payments as an engine asset and gives the archive a key for each
 * value, with a lower bound where there is one.
 */
#include "game/scene/payments/paycheck_manager_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(scene::PaycheckManagerData);

namespace scene {

void PaycheckManagerData::Fields(engine::Archive& a) {
  // The prices and price ranges carry a bound of zero, while the delays and the two stunt values
  // go without one. A renamed key no longer finds data written under the old one.
  a("payDelay", payDelay)("releasePayDelay", releasePayDelay)("healPayDelay", healPayDelay)(
      "vanishPayDelay", vanishPayDelay)("prisonMinConstantPrice", prisonMinConstantPrice, engine::AtLeast(0))(
      "prisonMaxPriceRange", prisonMaxPriceRange, engine::AtLeast(0))(
      "hospitalMinConstantPrice", hospitalMinConstantPrice, engine::AtLeast(0))(
      "hospitalMaxPriceRange", hospitalMaxPriceRange, engine::AtLeast(0))(
      "vehicleRepairSimplePrice", vehicleRepairSimplePrice, engine::AtLeast(0))(
      "vehicleRepairRarePrice", vehicleRepairRarePrice, engine::AtLeast(0))(
      "vehicleRepairLegendaryPrice", vehicleRepairLegendaryPrice, engine::AtLeast(0))(
      "vehicleNitroSimplePrice", vehicleNitroSimplePrice, engine::AtLeast(0))(
      "stuntScorePerDollar", stuntScorePerDollar)("stuntMinimumPay", stuntMinimumPay);
}

}  // namespace scene
