#pragma once
// For some minutes nobody can hurt the player. They pass by the wall clock, also in a pause.

#include <cstdint>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/time/worker.h"

namespace player {

class PlayerHandler;

class PlayerImmortalFeature : public engine::Tracked {
 public:
  PlayerImmortalFeature(core::ICoroutineHandler& coroutines, const PlayerImmortalSettings& data);
  void Init(PlayerHandler& playerHandler, state::EventMachine& eventMachine);
  void AddListeners();
  void RemoveListeners();

  engine::Event<> OnStartedEvent, OnFinishedEvent;
  engine::Event<float> OnUpdatedEvent;

  void Start();  // also anew
  void Finish();
  bool IsActive() const { return _active; }
  float GetPercent() const { return _percent; }  // what is left: from 1 to 0

 private:
  void Update();

  const PlayerImmortalSettings& _data;
  core::Worker _worker;
  PlayerHandler* _playerHandler = nullptr;
  state::EventMachine* _eventMachine = nullptr;
  int64_t _startTime = 0;  // Unix seconds
  float _percent = 0;
  bool _active = false;
};

}  // namespace player
