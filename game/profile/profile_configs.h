#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace profile {

// What a profile level needs and gives.
struct ProfileLevelRewardData {
  std::string id;  // stays: saves hold it
  core::ProfileLevelingUnlockableFeature unlockableFeature = core::ProfileLevelingUnlockableFeature::None;
  state::PurchasableObject* mainReward = nullptr;
  std::vector<state::PurchasableObject*> extraRewards;
  state::PurchasableObject* alternativeReward = nullptr;  // when the player has the other already
  float requiredExp = 0;                                  // from the level before
  core::SpriteReference overrideIcon;
  bool focusReward = false;
  core::WordIDs titleOverride = core::kEmptyWord;
  void Fields(engine::Archive& a);
};
// Not built yet: what earns experience.
class ProfileLevelingData : public engine::Asset {
 public:
  std::vector<ProfileLevelRewardData> levelRewards;
  int rewardIndexOffset = -2;  // from a level to its reward
  bool logging = false;
  int startLevelForOldPlayers = 10;
  std::vector<core::ProfileLevelingUnlockableFeature> StartUnlockedFeatures;
  void Fields(engine::Archive& a) override;
};
// Not built yet: groups, rewards and titles of the collections.
class CollectionsSettings : public engine::Asset {
 public:
  std::vector<core::CharactersCatalog*> CharactersCatalogs;
  void Fields(engine::Archive& a) override;
};
// Not built yet: the community's votes.
class VoteServiceData : public engine::Asset {
 public:
  void Fields(engine::Archive& a) override;
};
// The meme cards that hide in the city.
class MemesData : public engine::Asset {
 public:
  std::vector<state::MemeCardObject*> cards;
  int reward = 0;  // money for each
  void Fields(engine::Archive& a) override;
};
// Not built yet: what the achievements count.
class AchievementsManagerData : public engine::Asset {
 public:
  void Fields(engine::Archive& a) override;
};
class LevelingData : public engine::Asset {
 public:
  void Fields(engine::Archive& a) override;
};

}  // namespace profile
