#pragma once
// Which deeds in the city the partner hears of: at most one in a while.

#include "engine/base/object.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace scene {
class GamePlayHandler;
}

namespace profile {

class HamsterProvider;

class HamsterActionsController : public engine::Tracked {
 public:
  explicit HamsterActionsController(scene::GamePlayHandler& game);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 private:
  void RegisterUsefulEvent();

  scene::GamePlayHandler& _game;
  HamsterProvider& _partner;
  int64_t _allowedTime;  // Unix seconds
  core::Subscriptions _listening;
};

}  // namespace profile
