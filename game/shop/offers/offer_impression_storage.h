#pragma once
// Which offers the player has seen.

#include <cstdint>
#include <string>

#include "engine/data/field_rule.h"
#include "game/core/time/saved_time.h"
#include "game/shop/offers/offer_persistent_item.h"
#include "game/state/storage/saved_dictionary.h"

namespace shop {

using OfferImpressionDictionary = state::SavedDictionary<std::string, OfferPersistentItem>;

// The offers that come with playing time.
struct PlayTimeTriggerData {
  int index = 0;          // of the next rule, modulo their number
  int64_t timestamp = 0;  // Unix seconds of the last such offer

  template <class A>
  void Fields(A& a) {
    a("index", index, engine::Count);
    core::SavedTime(a, "timestamp", timestamp);
  }
};

struct OfferImpressionStorage {
  OfferImpressionDictionary data;  // by the product's name
  PlayTimeTriggerData playTimeData;

  template <class A>
  void Fields(A& a) {
    a("data", data)("playTimeData", playTimeData);
  }
  void Impression(const std::string& product, int64_t timestamp) {
    OfferPersistentItem& item = data[product];
    ++item.impressions;
    item.timestamp = timestamp;
  }
  OfferPersistentItem& GetImpressionsData(const std::string& product) { return data[product]; }
  void SetPlayTimeData(int index, int64_t timestamp) { playTimeData = {index, timestamp}; }
  const PlayTimeTriggerData& GetPlayTimeData() const { return playTimeData; }
};

}  // namespace shop
