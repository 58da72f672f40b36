#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"

namespace minigames {

// One mastery level of a job.
struct LevelDescription {
  int xp = 0;            // to finish it
  float multiplier = 1;  // of the pay
  void Fields(engine::Archive& a);
};
struct MiniGameRemoteData {
  bool menu = false;      // the job has a menu before it starts
  bool autoOrder = true;  // the first order comes at once
  std::vector<LevelDescription> levels;
  std::vector<int> starsToXp;      // by stars, from 0
  std::vector<int> rewardsLevels;  // at which level each reward comes
  void Fields(engine::Archive& a);
};
struct MiniGameRemoteConfig {
  MiniGameRemoteData taxi, police, ambulance, kitchen;
  int maxRewardsMultiplier = 0;
  bool isUnlockerEnabled = false;
  bool showInterWithoutCooldown = false;
  void Fields(engine::Archive& a);
};

// The better vehicle that a level brings.
struct MiniGameLevelReward {
  int level = 0;  // counts where the job's rewardsLevels has no entry for it
  core::SpriteReference icon;
  core::UnitSettings* originalSettings = nullptr;  // always the job's first vehicle
  core::UnitSettings* overrideSettings = nullptr;
  void Fields(engine::Archive& a);
};

// A job.
class MiniGameData : public engine::Asset {
 public:
  core::WordIDs title = core::kEmptyWord;
  core::SpriteReference icon, mascotImage;
  std::vector<MiniGameLevelReward> levelRewards;
  void Fields(engine::Archive& a) override;
};
class MiniGameServiceData : public engine::Asset {
 public:
  MiniGameData* taxiData = nullptr;
  MiniGameData* ambulanceData = nullptr;
  MiniGameData* kitchenData = nullptr;
  MiniGameData* policeData = nullptr;
  int adRewardMultiplier = 2;     // the highest rewards multiplier the player can reach with ads
  bool isUnlockerEnabled = true;  // job entry needs a rewarded ad
  // order-complete interstitials are preloaded and ignore the ad cooldown
  bool showInterWithoutCooldown = true;
  engine::Color levelRewardLockedColor;    // backgrounds of locked and reached level cells
  engine::Color levelRewardUnlockedColor;  // backgrounds of locked and reached level cells
  void Fields(engine::Archive& a) override;
};

}  // namespace minigames
