#pragma once
// The numbers of the skin machine. Lists of four go by ItemSkinRarity.

#include <array>

#include "engine/data/archive.h"

namespace skins {

struct SkinGachaRules {
  int stripLength = 15;  // cells that run past
  int handSlots = 4;     // so many of them for what the player holds or drives
  int ownedSlots = 3;    // and for what else he owns
  std::array<int, 4> raritySlots{8, 4, 2, 1};
  std::array<float, 4> chances{57, 28, 10, 5};  // weights, while there is a Legendary on the strip
  std::array<float, 4> chancesWithoutLegendary{65, 27, 8, 0};
  std::array<int, 4> pityThresholds{0, 10, 25, 40};  // spins until one as rare comes for certain; 0: never

  void Fields(engine::Archive& a) {
    a("stripLength", stripLength)("handSlots", handSlots)("ownedSlots", ownedSlots)(
        "raritySlots", raritySlots)("chances", chances)("chancesWithoutLegendary", chancesWithoutLegendary)(
        "pityThresholds", pityThresholds);
  }
};

}  // namespace skins
