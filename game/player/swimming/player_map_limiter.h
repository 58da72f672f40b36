#pragma once
// The sea is what bounds the world. This says where its level lies, and watches how long the player has been below it.

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/core/time/worker.h"

namespace player {

class PlayerHandler;

struct PlayerMapLimiterBindings {
  engine::Ref<engine::Node> WaterLine;
};

class PlayerMapLimiter : public engine::Tracked {
 public:
  PlayerMapLimiter(core::ICoroutineHandler& coroutines, state::PlayerMachine& playerMachine,
                   PlayerMapLimiterBindings bindings, const PlayerMapLimiterSettings& settings);
  void Init(PlayerHandler& playerHandler);
  void AddListeners();
  void RemoveListeners();

  engine::Event<> OnEnterUnderWaterEvent, OnExitUnderWaterEvent;
  engine::Event<float> OnUpdateUnderWaterEvent;  // the share of his air that is used up, 0 to 1

  void TryResetState();

 private:
  void OnExplorationEnter() { _worker.Start(); }
  void OnExplorationExit();
  bool IsAboveWaterLine() const;
  void CheckWater();

  const PlayerMapLimiterBindings _bindings;
  const PlayerMapLimiterSettings& _settings;
  state::PlayerMachine& _playerMachine;
  core::Worker _worker;
  PlayerHandler* _playerHandler = nullptr;
  bool _isUnderWater = false;
  float _underWaterStartTime = 0;
};

}  // namespace player
