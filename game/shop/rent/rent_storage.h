#pragma once
// What the player has rented so far.

#include "engine/data/field_rule.h"
#include "game/core/time/saved_time.h"

namespace shop {

struct RentStorage {
  int vehiclesPremiumTries = 0, weaponsPremiumTries = 0;
  int adOfferDay = 0;  // the local day, in days since 1970, of the two counts below
  int adOfferVehicles = 0, adOfferWeapons = 0;

  template <class A>
  void Fields(A& a) {
    a("vehiclesPremiumTries", vehiclesPremiumTries, engine::UsedUp);
    a("weaponsPremiumTries", weaponsPremiumTries, engine::UsedUp);
    core::SavedTime(a, "adOfferDay", adOfferDay, core::kLocalDays);
    a("adOfferVehicles", adOfferVehicles, engine::UsedUp);
    a("adOfferWeapons", adOfferWeapons, engine::UsedUp);
    core::MendNever(a, adOfferDay, adOfferVehicles > 0 || adOfferWeapons > 0, core::kLocalDays);
  }
};

}  // namespace shop
