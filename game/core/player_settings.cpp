/*
 * Registers three asset types for the player and binds their fields to archive keys: the boarding
 * values with their effects, the immortal time and the map limit.
 */
#include "game/core/player_settings.h"

#include "engine/data/archive.h"
#include "game/core/worker_settings.h"

ENGINE_ASSET(core::RigAnimatorSettings);
ENGINE_ASSET(core::PlayerImmortalSettings);
ENGINE_ASSET(core::PlayerMapLimiterSettings);

namespace core {

void RigAnimatorSettings::Fields(engine::Archive& a) {
  // Boarding and leaving have four values each under separate keys, so tuning one leaves the other
  // alone.
  a("boardingHeightOffset", boardingHeightOffset)("boardingRiseUpDuration", boardingRiseUpDuration)(
      "boardingFallDownDuration", boardingFallDownDuration)("boardingRigDuration", boardingRigDuration)(
      "unBoardingHeightOffset", unBoardingHeightOffset)("unBoardingRiseUpDuration", unBoardingRiseUpDuration)(
      "unBoardingFallDownDuration", unBoardingFallDownDuration)(
      "unBoardingRigDuration", unBoardingRigDuration)("riseEffect", riseEffect)("popEffect", popEffect);
}
// The key is duration here but maxDuration for the map limiter.
void PlayerImmortalSettings::Fields(engine::Archive& a) { a("worker", worker)("duration", duration); }
void PlayerMapLimiterSettings::Fields(engine::Archive& a) { a("worker", worker)("maxDuration", maxDuration); }

}  // namespace core
