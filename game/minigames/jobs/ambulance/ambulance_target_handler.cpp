#include "game/minigames/jobs/ambulance/ambulance_target_handler.h"

#include "game/core/text/word_ids.h"
#include "game/minigames/mini_game_machine.h"

namespace minigames {

using core::WordIDs;
using Self = AmbulanceTargetHandler;

Self::AmbulanceTargetHandler(const JobWorld& world, float zoneRadius)
    : TransportTargetHandler(world, zoneRadius), _state(world.machine.AmbulanceState) {}

void Self::AddListeners() {
  _listening.Add(_state.OnEnterWaitingCallEvent, [this] {
    _guide.StopLeading();
    _guide.Say("ambulance_waiting_call", WordIDs::ambulance_searching);
  });
  _listening.Add(_state.OnEnterPickingEvent, [this](auto&) { ShowDrive(); });
  _listening.Add(_state.OnEnterDeliveringEvent, [this](auto&) { ShowDrive(); });
  _listening.Add(_state.OnCompleteOrderEvent, this, &Self::OnOrderEnded);
  _listening.Add(_state.OnCancelOrderEvent, this, &Self::OnOrderEnded);
  _listening.Add(_state.OnRemainingTimeUpdatedEvent,
                 [this](float left) { _guide.ShowTime(PresentDrive(), left); });
  FollowVehicle(_state, "ambulance_fix", WordIDs::ambulance_fix);
}

const Order& Self::PresentDrive() const {
  return _state.IsPicking() ? *_state.Order()->PickingOrder : *_state.Order()->DeliveringOrder;
}

void Self::ShowDrive() {
  if (!_state.IsOrder()) return;
  _guide.LeadTo(PresentDrive());
  _guide.Say(PresentDrive(),
             _state.IsPicking() ? WordIDs::pick_up_the_patient : WordIDs::take_patient_to_hospital);
}

void Self::OnOrderEnded(const AmbulanceOrderPtr& order) {
  ShowEnd(*order->DeliveringOrder, WordIDs::take_patient_to_hospital, order->CancelReason);
}

}  // namespace minigames
