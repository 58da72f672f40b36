#pragma once
// While the configuration says so, each driving job costs one advert, which is shown when the player gets in.

#include <functional>

#include "game/core/screens/subscriptions.h"

namespace minigames {

class IMiniGameState;
class MiniGameMachine;

class MiniGameUnlocker : public engine::Tracked {
 public:
  struct Links {
    MiniGameMachine& machine;
    const bool& isEnabled;
    engine::Event<>& configUpdated;
    std::function<void(const std::string& placement, std::function<void()> onReward)> showRewarded;
    std::function<class AbstractSpecializedVehicle*()> currentVehicle;  // null in any other
  };
  explicit MiniGameUnlocker(Links links);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 private:
  void ApplyLock();
  void OnTryEnterMiniGame(IMiniGameState& job);

  const Links _links;
  core::Subscriptions _listening;
};

}  // namespace minigames
