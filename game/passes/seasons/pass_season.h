#pragma once
// A season of a pass: its levels, counted from 0, and what waits at each. Everybody gets both rewards of a level.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace shop {
class GiftPickupItem;
}

namespace passes {

// The first line of each reward's gift is its own marker: who holds it has taken the reward. The second is the thing.
class SbpLevelData {
 public:
  int requiredXp = 0;  // points from the level below to here
  shop::GiftPickupItem *regularReward = nullptr, *premiumReward = nullptr;
  // For whom the thing is his already; may be missing.
  shop::GiftPickupItem *regularRewardAlt = nullptr, *premiumRewardAlt = nullptr;
  void Fields(engine::Archive& a);
};

class SbpSeasonData : public engine::Asset {
 public:
  std::string id;  // its progress is stored by it
  core::WordIDs title = core::kEmptyWord;
  core::TemplateReference creative;  // the view behind its road
  std::vector<SbpLevelData> levels;

  int LastLevel() const { return int(levels.size()) - 1; }
  const SbpLevelData& Level(int number) const { return levels.at(size_t(number)); }
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace passes
