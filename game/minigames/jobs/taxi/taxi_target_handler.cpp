#include "game/minigames/jobs/taxi/taxi_target_handler.h"

#include "game/core/text/word_ids.h"
#include "game/minigames/mini_game_machine.h"
#include "game/npc/roles/scripted/job_customers.h"
#include "game/player/player_handler.h"

namespace minigames {

using core::WordIDs;

TaxiTargetHandler::TaxiTargetHandler(const JobWorld& world, float zoneRadius)
    : _state(world.machine.TaxiState),
      _playerHandler(world.player),
      _guide(world.events, world.navigator, &world.AddIcon("map/icons/job_destination"), zoneRadius) {}

void TaxiTargetHandler::AddListeners() {
  _listening.Add(_state.OnEnterSearchingEvent,
                 [this] { _guide.Say("taxi_search", WordIDs::find_the_customer); });
  _listening.Add(_state.OnPassengerSuggestedEvent, [this](npc::TaxiPassenger* passenger) {
    if (!passenger) return _guide.StopLeading();
    _guide.LeadTo("taxi_passenger_suggest", passenger->GetZone()->GetTransform());
  });
  _listening.Add(_state.OnEnterOrderEvent, [this](const OrderPtr& order) {
    _lastOrder = order;
    ShowOrder();
  });
  _listening.Add(_state.OnCompleteOrderEvent, this, &TaxiTargetHandler::OnOrderEnded);
  _listening.Add(_state.OnCancelOrderEvent, this, &TaxiTargetHandler::OnOrderEnded);
  _listening.Add(_state.OnVehicleStateUpdatedEvent, [this](VehicleState) { OnVehicleStateUpdated(); });
  _listening.Add(_state.OnRemainingTimeUpdatedEvent,
                 [this](float left) { _guide.ShowTime(*_state.Order(), left); });
  _listening.Add(_playerHandler.OnPlayerVehicleEnterEvent, this, &TaxiTargetHandler::OnVehicleStateUpdated);
  _listening.Add(_playerHandler.OnPlayerVehicleExitEvent, [this](auto) {
    if (_state.IsActive()) _guide.StopLeading();
  });
  _listening.Add(_state.OnExitStateEvent, [this] {
    _lastOrder.reset();
    _guide.Leave();
  });
}

void TaxiTargetHandler::ShowOrder() {
  _guide.LeadTo(*_lastOrder);
  _guide.Say(*_lastOrder, WordIDs::take_client_to_destination);
}

void TaxiTargetHandler::OnOrderEnded(const OrderPtr& order) {
  _lastOrder.reset();
  if (order->CancelReason == OrderCancelReason::VehicleBroken) return;  // the call for a repair stays
  _guide.StopLeading();
  _guide.Say(*order, WordIDs::take_client_to_destination);
}

void TaxiTargetHandler::OnVehicleStateUpdated() {
  if (!_state.IsPlayerInVehicle()) return;
  if (_state.KnownVehicleState() == VehicleState::Broken) {
    _guide.StopLeading();
    _guide.Say("taxi_fix", WordIDs::taxi_fix);
  } else if (_lastOrder) {
    ShowOrder();
  }
}

}  // namespace minigames
