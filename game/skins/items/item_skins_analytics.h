#pragma once

#include "game/core/base/forward.h"

namespace skins {

// Not built yet: nothing about item skins is reported.
class ItemSkinsAnalytics {
 public:
  ItemSkinsAnalytics(services::AnalyticsProvider&, ItemSkinsProvider&, SkinGachaProvider&) {}
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace skins
