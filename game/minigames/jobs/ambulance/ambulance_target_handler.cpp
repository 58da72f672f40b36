#include "game/minigames/jobs/ambulance/ambulance_target_handler.h"

#include "game/core/text/word_ids.h"
#include "game/minigames/mini_game_machine.h"
#include "game/player/player_handler.h"

namespace minigames {

using core::WordIDs;
using Self = AmbulanceTargetHandler;

Self::AmbulanceTargetHandler(const JobWorld& world, float zoneRadius)
    : _state(world.machine.AmbulanceState),
      _playerHandler(world.player),
      _guide(world.events, world.navigator, &world.AddIcon("map/icons/job_destination"), zoneRadius) {}

void Self::AddListeners() {
  _listening.Add(_state.OnEnterWaitingCallEvent, [this] {
    _guide.StopLeading();
    _guide.Say("ambulance_waiting_call", WordIDs::ambulance_searching);
  });
  _listening.Add(_state.OnEnterPickingEvent, [this](auto&) { ShowDrive(); });
  _listening.Add(_state.OnEnterDeliveringEvent, [this](auto&) { ShowDrive(); });
  _listening.Add(_state.OnCompleteOrderEvent, this, &Self::OnOrderEnded);
  _listening.Add(_state.OnCancelOrderEvent, this, &Self::OnOrderEnded);
  _listening.Add(_state.OnVehicleStateUpdatedEvent, [this](VehicleState) { OnVehicleStateUpdated(); });
  _listening.Add(_state.OnRemainingTimeUpdatedEvent,
                 [this](float left) { _guide.ShowTime(PresentDrive(), left); });
  _listening.Add(_playerHandler.OnPlayerVehicleEnterEvent, this, &Self::OnVehicleStateUpdated);
  _listening.Add(_playerHandler.OnPlayerVehicleExitEvent, [this](auto) {
    if (_state.IsActive()) _guide.StopLeading();
  });
  _listening.Add(_state.OnExitStateEvent, [this] { _guide.Leave(); });
}

const Order& Self::PresentDrive() const {
  return _state.IsPicking() ? *_state.Order()->PickingOrder : *_state.Order()->DeliveringOrder;
}

void Self::ShowDrive() {
  _guide.LeadTo(PresentDrive());
  _guide.Say(PresentDrive(),
             _state.IsPicking() ? WordIDs::pick_up_the_patient : WordIDs::take_patient_to_hospital);
}

void Self::OnOrderEnded(const AmbulanceOrderPtr& order) {
  if (order->CancelReason == OrderCancelReason::VehicleBroken) return;  // the call for a repair stays
  _guide.StopLeading();
  _guide.Say(*order->DeliveringOrder, WordIDs::take_patient_to_hospital);
}

void Self::OnVehicleStateUpdated() {
  if (!_state.IsPlayerInVehicle()) return;
  if (_state.KnownVehicleState() == VehicleState::Broken) {
    _guide.StopLeading();
    _guide.Say("ambulance_fix", WordIDs::ambulance_fix);
  } else if (_state.IsOrder()) {
    ShowDrive();
  }
}

}  // namespace minigames
