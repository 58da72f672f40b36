#include "game/state/player_record/player_service_data.h"

#include "engine/data/archive.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(state::PlayerServiceData);

namespace state {

void PlayerServiceData::Fields(engine::Archive& a) {
  a("rwPickupWalkingDuration", rwPickupWalkingDuration)("rwPickupDrivingDuration", rwPickupDrivingDuration)(
      "vehiclesPremiumTries", vehiclesPremiumTries)("weaponsPremiumTries", weaponsPremiumTries)(
      "vehiclesPremiumActive", vehiclesPremiumActive)("weaponsPremiumActive", weaponsPremiumActive)(
      "allowedRentItems", allowedRentItems)("allowedPremiumItems", allowedPremiumItems)(
      "showGameplayPromo", showGameplayPromo)("showMenuSession", showMenuSession)(
      "showDailyRewardSession", showDailyRewardSession)("showOfferSession", showOfferSession)(
      "ammoMultiplier", ammoMultiplier)("showReceiveItemScreen", showReceiveItemScreen)(
      "showRespawnScreen", showRespawnScreen)("showJobBoard", showJobBoard)(
      "ammoReloadWithExtend", ammoReloadWithExtend)("ammoReloadShowConfirm", ammoReloadShowConfirm);
}

}  // namespace state
