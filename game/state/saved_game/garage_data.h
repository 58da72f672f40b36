#pragma once
// Which vehicle stands in which garage.

#include "game/state/storage/saved_dictionary.h"

namespace state {

using GarageDictionary = SavedDictionary<int, int>;

struct GarageData {
  GarageDictionary garage;  // slot id to vehicle id

  template <class A>
  void Fields(A& a) {
    a("garage", garage);
  }
  GarageDictionary& GetGarages() { return garage; }
  void SetGarageVehicle(int garageId, int vehicleId) { garage[garageId] = vehicleId; }
};

}  // namespace state
