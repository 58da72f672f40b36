#pragma once

#include "game/core/forward.h"

namespace skins {

// Not built yet: nothing earns skin coins.
class SkinCoinRewards {
 public:
  SkinCoinRewards(ItemSkinsConfig*, SkinGachaProvider&, shop::GiftsProvider&) {}
};

}  // namespace skins
