#include "game/profile/profile_configs.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(profile::ProfileLevelingData);
ENGINE_ASSET(profile::CollectionsSettings);
ENGINE_ASSET(profile::VoteServiceData);
ENGINE_ASSET(profile::MemesData);
ENGINE_ASSET(profile::AchievementsManagerData);
ENGINE_ASSET(profile::LevelingData);

namespace profile {

void ProfileLevelRewardData::Fields(engine::Archive& a) {
  a("id", id)("unlockableFeature", unlockableFeature)("mainReward", mainReward)("extraRewards", extraRewards)(
      "alternativeReward", alternativeReward)("requiredExp", requiredExp)("overrideIcon", overrideIcon)(
      "focusReward", focusReward)("titleOverride", titleOverride);
}
void ProfileLevelingData::Fields(engine::Archive& a) {
  a("levelRewards", levelRewards)("rewardIndexOffset", rewardIndexOffset)("logging", logging)(
      "startLevelForOldPlayers", startLevelForOldPlayers)("StartUnlockedFeatures", StartUnlockedFeatures);
}
void CollectionsSettings::Fields(engine::Archive& a) { a("CharactersCatalogs", CharactersCatalogs); }
void VoteServiceData::Fields(engine::Archive&) {}
void MemesData::Fields(engine::Archive& a) { a("cards", cards)("reward", reward); }
void AchievementsManagerData::Fields(engine::Archive&) {}
void LevelingData::Fields(engine::Archive&) {}

}  // namespace profile
