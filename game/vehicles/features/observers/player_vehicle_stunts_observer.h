#pragma once
// Only the vehicle that the player drives looks out for stunts and is helped over ramps. This switches both on and
// off, and tells the game how each combo goes.

#include "engine/async/routine.h"
#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/vehicles/physics/stunt_data.h"

namespace player {
class PlayerHandler;
}

namespace vehicles {

class JumpAssist;
class StuntDetect;

class PlayerVehicleStuntsObserver : public engine::Tracked {
 public:
  PlayerVehicleStuntsObserver(core::ICoroutineHandler& coroutines, state::PlayerMachine& playerMachine,
                              player::PlayerHandler& playerHandler, state::EventMachine& eventMachine)
      : _coroutines(coroutines),
        _playerMachine(playerMachine),
        _playerHandler(playerHandler),
        _eventMachine(eventMachine) {}
  void AddListeners();
  void RemoveListeners();

  engine::Event<> OnStartedEvent, OnCanceledEvent;
  engine::Event<const StuntData&> OnUpdatedEvent;  // in every frame of a combo but its first
  engine::Event<const StuntData&> OnCompleteEvent;

 private:
  void OnDriving();
  void OnWalking();
  void OnStarted();
  void OnComplete();
  void OnCanceled();
  void StopObserving();
  static engine::Routine Observe(engine::Ref<PlayerVehicleStuntsObserver> self);

  core::ICoroutineHandler& _coroutines;
  state::PlayerMachine& _playerMachine;
  player::PlayerHandler& _playerHandler;
  state::EventMachine& _eventMachine;
  engine::Ref<JumpAssist> _jumpAssist;
  engine::Ref<StuntDetect> _stuntDetect;
  engine::RoutineHandle _stuntObserver;
  core::Subscriptions _listening;
};

}  // namespace vehicles
