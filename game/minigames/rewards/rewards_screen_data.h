#pragma once

#include <vector>

#include "game/core/base/enums.h"
#include "game/core/screens/windows/base_screen_data.h"
#include "game/minigames/mini_game_service_data.h"

namespace minigames {

struct MiniGameOrderReward {
  core::WordIDs Title;
  const state::ItemObject* Resource;
  int Count;
};

// What the screen after an order shows. Experience is counted from the very beginning.
struct MiniGameRewardsScreenData : core::BaseScreenData {
  core::MiniGameType MiniGameType = core::MiniGameType::None;
  const ::minigames::MiniGameData* Job = nullptr;  // its title, its pictures and the rewards of its levels
  const MiniGameRemoteData* MiniGameData = nullptr;
  std::vector<MiniGameOrderReward> OrderRewards;  // already multiplied
  int CurrentLevel = 1;                           // before this order
  int PreviousXp = 0, CurrentXp = 0;              // the count runs from the one to the other
  int DeltaXp = 0;                                // what this order brings
  int TotalXp = 0;                                // that reaches the top level
  int Multiplier = 2;                             // that the next advert would give
};

}  // namespace minigames
