#pragma once
// Loading is fast while the world is brought up somewhere, and while the intro or the outro plays.

#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace world {
class WorldModule;
}

namespace scene {

class PerformanceHandler {
 public:
  void Init(state::PlayerMachine& playerMachine, world::WorldModule& worldModule,
            core::LoadingPriorityProvider& priority);
  void AddListeners();
  void RemoveListeners();

 private:
  void OnCinematicEnter(core::Cinematic kind);
  void OnCinematicExit();
  void Request();
  void GiveBack();

  state::PlayerMachine* _playerMachine = nullptr;
  world::WorldModule* _worldModule = nullptr;
  engine::Ref<core::LoadingPriorityProvider> _priority;
  core::Subscriptions _listening;
  int _requests = 0;
  bool _isCutscene = false;
};

}  // namespace scene
