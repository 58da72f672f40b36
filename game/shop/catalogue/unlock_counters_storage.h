#pragma once
// Adverts watched towards products of the shop.

#include "engine/data/field_rule.h"
#include "game/state/storage/amounts.h"
#include "game/state/storage/saved_dictionary.h"

namespace shop {

using UnlockCountersDictionary = state::SavedDictionary<int, int>;

struct UnlockCountersStorage {
  UnlockCountersDictionary counters;  // by the product's unlock id

  template <class A>
  void Fields(A& a) {
    state::SavedAmount(a, "counters", counters);
  }
  int Increment(int id) { return ++counters[id]; }
  void Clear(int id) { counters[id] = 0; }
  int GetCount(int id) const { return counters.Get(id); }
};

}  // namespace shop
