#pragma once
// The player's level.

#include <string>
#include <vector>

#include "engine/data/field_rule.h"
#include "game/core/assets/icon_source.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace profile {

ENGINE_ENUM(RewardItemIconSource, Unknown, Override, MainReward, AlternativeReward, SkinCoin);

// What a reward was when it was given. Its title and picture are found anew from the source: words are numbered anew
// with every build.
struct RewardItemStateData {
  std::string Id;
  core::WordIDs Title = core::kEmptyWord;
  int Count = 0;
  RewardItemIconSource IconSource = RewardItemIconSource::Unknown;
  core::IconSource Icon;  // not stored

  template <class A>
  void Fields(A& a) {
    int title = int(Title);  // no word may have its old number any more
    a("Id", Id)("Title", title)("Count", Count, engine::Count)("IconSource", IconSource);
    Title = core::WordIDs(title);
  }
};

struct ProfileLevelingStorage {
  int Level = 1;
  float Exp = 0;                   // within this level
  bool HandledOldPlayers = false;  // those from before there were levels have got theirs
  std::vector<core::ProfileLevelingUnlockableFeature> UnlockedFeatures;
  std::vector<std::string> ClaimedRewardIds;  // from older saves
  std::vector<std::string> EnteredVehicles;   // from older saves
  std::vector<std::string> EquippedSkins;
  std::vector<RewardItemStateData> ClaimedRewardStates;
  bool ShowedSbpRewards = false;  // the starter pass was announced

  template <class A>
  void Fields(A& a) {
    a("Level", Level, engine::Between(1, 1e9));
    a("Exp", Exp, engine::AtLeast(0));
    a("HandledOldPlayers", HandledOldPlayers);
    a("UnlockedFeatures", UnlockedFeatures);
    a("ClaimedRewardIds", ClaimedRewardIds);
    a("EnteredVehicles", EnteredVehicles);
    a("EquippedSkins", EquippedSkins);
    a("ClaimedRewardStates", ClaimedRewardStates);
    a("ShowedSbpRewards", ShowedSbpRewards);
  }
};

}  // namespace profile
