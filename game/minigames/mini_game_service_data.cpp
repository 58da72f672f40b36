#include "game/minigames/mini_game_service_data.h"

#include "engine/data/archive.h"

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
void MiniGameData::Fields(engine::Archive& a) { a("title", title)("icon", icon)("mascotImage", mascotImage); }
void MiniGameServiceData::Fields(engine::Archive& a) {
  a("orderPlusSignTemplate", orderPlusSignTemplate)("taxiData", taxiData)("ambulanceData", ambulanceData)(
      "kitchenData", kitchenData)("policeData", policeData)("adRewardMultiplier", adRewardMultiplier)(
      "isUnlockerEnabled", isUnlockerEnabled)("showInterWithoutCooldown", showInterWithoutCooldown)(
      "levelRewardLockedColor", levelRewardLockedColor)("levelRewardUnlockedColor", levelRewardUnlockedColor);
}

}  // namespace minigames
