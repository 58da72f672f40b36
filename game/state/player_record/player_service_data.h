#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace state {

class PlayerServiceData : public engine::Asset {
 public:
  float rwPickupWalkingDuration = 1.2f;  // seconds for which a rewarded pick-up is held, on foot
  float rwPickupDrivingDuration = 3;     // and in a vehicle
  int vehiclesPremiumTries = 2;
  int weaponsPremiumTries = 2;
  bool vehiclesPremiumActive = false;
  bool weaponsPremiumActive = false;
  std::vector<ItemObject*> allowedRentItems, allowedPremiumItems;
  bool showGameplayPromo = true;
  int showMenuSession = 1;  // sessions before this one open in the game, all others in the main menu
  int showDailyRewardSession = 1;
  int showOfferSession = 2;
  int ammoMultiplier = 0;
  bool showReceiveItemScreen = true;
  bool showRespawnScreen = true;
  bool showJobBoard = true;
  bool ammoReloadWithExtend = false;
  bool ammoReloadShowConfirm = false;
  void Fields(engine::Archive& a) override;
};

}  // namespace state
