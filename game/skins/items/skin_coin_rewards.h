#pragma once

#include "game/core/base/forward.h"

namespace skins {

// Not built yet: nothing earns skin coins.
class SkinCoinRewards {
 public:
  SkinCoinRewards(ItemSkinsConfig*, SkinGachaProvider&, shop::GiftsProvider&) {}
  int GetRaceCoins(int /*position*/) const { return 0; }
};

}  // namespace skins
