#pragma once
// What the player has rented so far.

namespace shop {

struct RentStorage {
  int vehiclesPremiumTries = 0, weaponsPremiumTries = 0;
  int adOfferDay = 0;  // the local day, in days since 1970, of the two counts below
  int adOfferVehicles = 0, adOfferWeapons = 0;

  template <class A>
  void Fields(A& a) {
    a("vehiclesPremiumTries", vehiclesPremiumTries);
    a("weaponsPremiumTries", weaponsPremiumTries);
    a("adOfferDay", adOfferDay);
    a("adOfferVehicles", adOfferVehicles);
    a("adOfferWeapons", adOfferWeapons);
  }
};

}  // namespace shop
