#pragma once
// The levels of the profile: what each needs, opens and gives.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/assets/icon_source.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace profile {

class BaseExpGainRule;

class ProfileLevelRewardData : public engine::Asset {
 public:
  std::string id;  // stays: saves hold it
  core::ProfileLevelingUnlockableFeature unlockableFeature = core::ProfileLevelingUnlockableFeature::None;
  state::PurchasableObject* mainReward = nullptr;
  std::vector<state::PurchasableObject*> extraRewards;    // with the main one
  state::PurchasableObject* alternativeReward = nullptr;  // when he has the main one, or the feature, already
  float requiredExp = 0;                                  // from the level before
  core::SpriteReference overrideIcon;                     // of a feature
  bool focusReward = false;                               // a big one, to look forward to
  core::WordIDs titleOverride = core::kEmptyWord;         // of a feature
  core::SpriteReference whereToFind;                      // a feature: what leads to it, as the phone
  core::WordIDs whereText = core::kEmptyWord;             // the same in words
  bool overrideVisual = false;                            // its card has this colour
  engine::Color rewardBackgroundColor;

  core::IconSource GetIcon() const;
  void Fields(engine::Archive& a) override;
};

class ProfileLevelingData : public engine::Asset {
 public:
  std::vector<ProfileLevelRewardData*> levelRewards;  // from level 2 on
  int rewardIndexOffset = -2;                         // from a level to its reward
  bool logging = false;
  int startLevelForOldPlayers = 10;  // who played before there were levels
  std::vector<BaseExpGainRule*> rules;
  std::vector<core::ProfileLevelingUnlockableFeature> StartUnlockedFeatures;
  int LastLevel() const { return int(levelRewards.size()) - 1 - rewardIndexOffset; }
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace profile
