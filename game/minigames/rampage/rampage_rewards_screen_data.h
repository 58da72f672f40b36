#pragma once

#include <string>

namespace minigames {

struct RampageRewardsScreenData {
  std::string ScreenId, PlacementId;
  bool IsPlayerAction = false;

  void SetData(std::string placement, bool isPlayerAction) {
    *this = {"rampage_rewards_screen", std::move(placement), isPlayerAction};
  }
};

}  // namespace minigames
