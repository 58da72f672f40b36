#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace scene {

struct Bonus {
  std::vector<int> values;  // of the coins that drop
  void Fields(engine::Archive& a);
};
// What a victim drops.
class VictimBonusManagerData : public engine::Asset {
 public:
  std::vector<Bonus> bonuses, bigBonuses;
  float chance = 0.7f;
  float bigBonusChance = 0.03f;
  float spawnVerticalOffset = 0.7f;  // metres
  void Fields(engine::Archive& a) override;
};

}  // namespace scene
