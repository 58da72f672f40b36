#pragma once
// How often an offer has been shown.

#include <cstdint>

#include "engine/data/field_rule.h"
#include "game/core/time/saved_time.h"

namespace shop {

struct OfferPersistentItem {
  int impressions = 0;
  int64_t timestamp = 0;  // Unix seconds of the last time

  template <class A>
  void Fields(A& a) {
    a("impressions", impressions, engine::Count);
    core::SavedTime(a, "timestamp", timestamp);
  }
};

}  // namespace shop
