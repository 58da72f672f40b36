/*
 * Ties the fields of the jobs' settings to the keys under which an archive knows them. The types
 * nest: MiniGameRemoteConfig holds four MiniGameRemoteData, and each of these a list of
 * LevelDescription, so a level's keys are listed once and serve all four jobs. A key is part of
 * the data format: whoever changes one here has to change the stored data too.
 */
#include "game/minigames/mini_game_service_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/unit_settings.h"

ENGINE_ASSET(minigames::MiniGameData);
ENGINE_ASSET(minigames::MiniGameServiceData);

namespace minigames {

void LevelDescription::Fields(engine::Archive& a) { a("xp", xp)("multiplier", multiplier); }
void MiniGameRemoteData::Fields(engine::Archive& a) {
  a("menu", menu)("autoOrder", autoOrder)("levels", levels)("starsToXp", starsToXp)("rewardsLevels",
                                                                                    rewardsLevels);
}
void MiniGameRemoteConfig::Fields(engine::Archive& a) {
  a("taxi", taxi)("police", police)("ambulance", ambulance)("kitchen", kitchen)(
      "maxRewardsMultiplier", maxRewardsMultiplier)("isUnlockerEnabled", isUnlockerEnabled)(
      "showInterWithoutCooldown", showInterWithoutCooldown);
}
void MiniGameLevelReward::Fields(engine::Archive& a) {
  a("level", level)("icon", icon)("originalSettings", originalSettings)("overrideSettings", overrideSettings);
}

void MiniGameData::Fields(engine::Archive& a) {
  a("title", title)("icon", icon)("mascotImage", mascotImage)("levelRewards", levelRewards);
}
void MiniGameServiceData::Fields(engine::Archive& a) {
  // Two of these flags also stand in MiniGameRemoteConfig, but there they begin as false and here
  // as true.
  a("taxiData", taxiData)("ambulanceData", ambulanceData)("kitchenData", kitchenData)(
      "policeData", policeData)("adRewardMultiplier", adRewardMultiplier)(
      "isUnlockerEnabled", isUnlockerEnabled)("showInterWithoutCooldown", showInterWithoutCooldown)(
      "levelRewardLockedColor", levelRewardLockedColor)("levelRewardUnlockedColor", levelRewardUnlockedColor);
}

}  // namespace minigames
