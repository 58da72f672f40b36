/*
 * Turns the events of the taxi job into guidance for the driver. A search brings a general hint, a
 * suggested passenger brings a lead to his zone, and an order brings the route to the goal. The
 * order is kept until it is completed or cancelled or the job ends, so that ShowDrive can show its
 * route again.
 */
#include "game/minigames/jobs/taxi/taxi_target_handler.h"

#include "game/core/text/word_ids.h"
#include "game/minigames/mini_game_machine.h"
#include "game/npc/roles/scripted/job_customers.h"

namespace minigames {

using core::WordIDs;

TaxiTargetHandler::TaxiTargetHandler(const JobWorld& world, float zoneRadius)
    : TransportTargetHandler(world, zoneRadius), _state(world.machine.TaxiState) {}

void TaxiTargetHandler::AddListeners() {
  _listening.Add(_state.OnEnterSearchingEvent,
                 [this] { _guide.Say("taxi_search", WordIDs::find_the_customer); });
  _listening.Add(_state.OnPassengerSuggestedEvent, [this](npc::TaxiPassenger* passenger) {
    // Null means that nobody waits, so the old lead is taken away.
    passenger ? LeadTo(*passenger) : _guide.StopLeading();
  });
  // He got out of his old cab for a better one, and that ended the way.
  _listening.Add(_state.OnVehicleChangedEvent, [this] {
    if (_state.TargetPassenger()) LeadTo(*_state.TargetPassenger());
  });
  _listening.Add(_state.OnEnterOrderEvent, [this](const OrderPtr& order) {
    // Stored first, because ShowDrive reads it from there.
    _lastOrder = order;
    ShowDrive();
  });
  _listening.Add(_state.OnCompleteOrderEvent, this, &TaxiTargetHandler::OnOrderEnded);
  _listening.Add(_state.OnCancelOrderEvent, this, &TaxiTargetHandler::OnOrderEnded);
  _listening.Add(_state.OnRemainingTimeUpdatedEvent,
                 [this](float left) { _guide.ShowTime(*_state.Order(), left); });
  _listening.Add(_state.OnExitStateEvent, [this] { _lastOrder.reset(); });
  FollowVehicle(_state, "taxi_fix", WordIDs::taxi_fix);
}

void TaxiTargetHandler::LeadTo(const npc::TaxiPassenger& passenger) const {
  _guide.Suggest("taxi_passenger_suggest", passenger.GetZone()->GetTransform());
}

void TaxiTargetHandler::ShowDrive() {
  // With no passenger on board there is no order, and so no route to bring back.
  if (!_lastOrder) return;
  _guide.LeadTo(*_lastOrder);
  _guide.Say(*_lastOrder, WordIDs::take_client_to_destination);
}

void TaxiTargetHandler::OnOrderEnded(const OrderPtr& order) {
  // Forgotten before the end is shown, so ShowDrive can no longer revive this route.
  _lastOrder.reset();
  ShowEnd(*order, WordIDs::take_client_to_destination, order->CancelReason);
}

}  // namespace minigames
