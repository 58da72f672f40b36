#include "game/profile/leveling/profile_leveling_data.h"

#include <set>

#include "engine/data/archive.h"
#include "game/profile/leveling/exp_gain_rules.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(profile::ProfileLevelRewardData);
ENGINE_ASSET(profile::ProfileLevelingData);

namespace profile {

core::IconSource ProfileLevelRewardData::GetIcon() const {
  if (overrideIcon.IsValid()) return overrideIcon;
  return mainReward ? mainReward->Icon() : core::IconSource();
}

void ProfileLevelRewardData::Fields(engine::Archive& a) {
  a("id", id)("unlockableFeature", unlockableFeature)("mainReward", mainReward, engine::MayBeMissing)(
      "extraRewards", extraRewards)("alternativeReward", alternativeReward, engine::MayBeMissing)(
      "requiredExp", requiredExp, engine::AtLeast(0))("overrideIcon", overrideIcon, engine::MayBeMissing)(
      "focusReward", focusReward)("titleOverride", titleOverride)(
      "whereToFind", whereToFind, engine::MayBeMissing)("whereText", whereText)(
      "overrideVisual", overrideVisual)("rewardBackgroundColor", rewardBackgroundColor);
}

void ProfileLevelingData::Fields(engine::Archive& a) {
  a("levelRewards", levelRewards)("rewardIndexOffset", rewardIndexOffset)("logging", logging)(
      "startLevelForOldPlayers", startLevelForOldPlayers, engine::AtLeast(1))("rules", rules)(
      "StartUnlockedFeatures", StartUnlockedFeatures);
}

void ProfileLevelingData::Check(const std::function<void(std::string)>& report) const {
  if (levelRewards.empty()) report("levelRewards: it needs at least one");
  if (startLevelForOldPlayers > LastLevel())
    report("startLevelForOldPlayers: the last level is " + std::to_string(LastLevel()));
  std::set<std::string> ids;
  for (const ProfileLevelRewardData* reward : levelRewards) {
    if (!reward) {
      report("levelRewards has an empty entry");
    } else if (reward->id.empty() || !ids.insert(reward->id).second) {
      report("levelRewards: \"" + reward->id + "\" is no id of its own");
    }
  }
}

}  // namespace profile
