#pragma once
// Adverts watched towards products of the shop.

#include "game/state/saved_dictionary.h"

namespace state {

using UnlockCountersDictionary = SavedDictionary<int, int>;

struct UnlockCountersStorage {
  UnlockCountersDictionary counters;  // by the product's unlock id

  template <class A>
  void Fields(A& a) {
    a("counters", counters);
  }
  int Increment(int id) { return ++counters[id]; }
  void Clear(int id) { counters[id] = 0; }
  int GetCount(int id) const { return counters.Get(id); }
};

}  // namespace state
