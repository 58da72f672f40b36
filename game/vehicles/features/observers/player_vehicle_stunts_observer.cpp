/*
 * Switches stunt detection and jump help on for the vehicle the player gets into and off again
 * when he leaves it. While he drives, the detector's combo reports its start, completion or
 * cancelling here, and these are passed on as this class's own events; a coroutine adds the
 * running score frame by frame between start and end.
 */
#include "game/vehicles/features/observers/player_vehicle_stunts_observer.h"

#include <utility>

#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/vehicles/physics/dynamics/assists/jump_assist.h"
#include "game/vehicles/physics/dynamics/stunts/stunt_detect.h"

namespace vehicles {

using Self = PlayerVehicleStuntsObserver;

// An ejection ends the ride too: the empty car must not go on scoring while he flies.
void PlayerVehicleStuntsObserver::AddListeners() {
  _listening.Add(_playerMachine.ExplorationState.OnDrivingEvent, this, &Self::OnDriving);
  _listening.Add(_playerMachine.ExplorationState.OnWalkingEvent, this, &Self::OnWalking);
  _listening.Add(_playerMachine.RagdollState.OnEnterStateEvent, this, &Self::OnWalking);
}

void PlayerVehicleStuntsObserver::RemoveListeners() { _listening.Clear(); }

void PlayerVehicleStuntsObserver::OnDriving() {
  IEnterableVehicle* vehicle = _playerHandler.GetCurrentVehicle();
  if (!vehicle) return;
  if ((_stuntDetect = vehicle->GetVehicleGo()->GetComponent<StuntDetect>())) {
    _stuntDetect->SetEnabled(true);
    _stuntDetect->AwaitLanding();
    StateController& combo = _stuntDetect->GetStunts().GetStateController();
    // Reset comes before the listeners are added, so nothing it raises can reach them.
    combo.Reset();
    combo.OnStarted.Add(this, &Self::OnStarted);
    combo.OnComplete.Add(this, &Self::OnComplete);
    combo.OnCanceled.Add(this, &Self::OnCanceled);
  }
  if ((_jumpAssist = vehicle->GetVehicleGo()->GetComponent<JumpAssist>())) _jumpAssist->SetEnabled(true);
}

void PlayerVehicleStuntsObserver::OnWalking() {
  StopObserving();
  if (_stuntDetect) {
    StateController& combo = _stuntDetect->GetStunts().GetStateController();
    // Cancelled while the listeners are still attached, so that a combo cut short by the exit can
    // still be reported as cancelled. Ragdoll and walking may both lead here for one ride; the
    // second time both references are empty and nothing is cancelled twice.
    combo.Cancel();
    combo.OnStarted.Remove(this, &Self::OnStarted);
    combo.OnComplete.Remove(this, &Self::OnComplete);
    combo.OnCanceled.Remove(this, &Self::OnCanceled);
    _stuntDetect->SetEnabled(false);
  }
  if (_jumpAssist) _jumpAssist->SetEnabled(false);
  _stuntDetect.Clear();
  _jumpAssist.Clear();
}

void PlayerVehicleStuntsObserver::OnStarted() {
  OnStartedEvent();
  if (!_stuntObserver) _stuntObserver = _coroutines.StartCoroutine(Observe(this));
}

void PlayerVehicleStuntsObserver::OnComplete() {
  StopObserving();
  // A copy, taken before anybody is told, so that the event and the event machine get the same
  // result even if a listener changes the combo.
  StuntData result = _stuntDetect->GetStunts().GetData();
  OnCompleteEvent(result);
  _eventMachine.FireStuntCompleted(result);
}

void PlayerVehicleStuntsObserver::OnCanceled() {
  StopObserving();
  OnCanceledEvent();
}

void PlayerVehicleStuntsObserver::StopObserving() {
  // The handle is emptied along with the stop, or OnStarted would take the old routine for a
  // running one and start none for the next combo.
  _coroutines.StopCoroutine(std::exchange(_stuntObserver, {}));
}

engine::Routine PlayerVehicleStuntsObserver::Observe(engine::Ref<Self> self) {
  co_yield engine::Wait::Frame();
  // Both are asked again after each wait, because the observer or the vehicle may have gone in the
  // meantime.
  while (self && self->_stuntDetect) {
    self->OnUpdatedEvent(self->_stuntDetect->GetStunts().GetData());
    co_yield engine::Wait::Frame();
  }
}

static const scene::SceneObject<Self> row("PlayerVehicleStuntsObserver", [](scene::GamePlayHandler& game) {
  return std::make_unique<Self>(game, *game.PlayerMachine, *game.PlayerHandler, *game.EventMachine);
});

}  // namespace vehicles
