/*
 * Runs the taxi job as a switch between searching and delivering, driven by the vehicle's
 * condition and by reports from outside. A serviceable vehicle starts the search, and a broken one
 * ends the search or fails the order. The search has to be left before an order can be entered.
 * Each ending clears its flag before raising its event, so a second call does nothing.
 */
#include "game/minigames/states/taxi_state.h"

#include "game/minigames/jobs/job_manager_data.h"
#include "game/npc/roles/scripted/job_customers.h"
#include "game/state/modes/play_time.h"

namespace minigames {

TaxiState::TaxiState(JobApplicant player, const TaxiPassengersSettings& settings)
    : TransportJobState(std::move(player), core::MiniGameType::Taxi,
                        core::ProfileLevelingUnlockableFeature::ActivityTaxi,
                        settings.brokenVehicleHealthPercent) {}

void TaxiState::OnEnterState() {
  BaseState::OnEnterState();
  // With None as the known state, TakePlayersVehicle finds a change whatever the vehicle's health,
  // and a serviceable one starts the search at once. The flags must be reset before that call.
  _vehicleState = VehicleState::None;
  _isDelivering = _isSearching = _isCancelOrderStarted = false;
  TakePlayersVehicle();
}

void TaxiState::OnExitState() {
  OnExitSearching();
  TryCancelOrderWithReason(OrderCancelReason::PlayerQuitVehicle);
  // Dropped without SetVehicle, so leaving the job reports neither a changed nor a broken vehicle.
  DropVehicle();
  BaseState::OnExitState();
}

void TaxiState::OnVehicleBroken() {
  OnExitSearching();
  TryCancelOrderWithReason(OrderCancelReason::VehicleBroken);
}

void TaxiState::OnEnterSearching() {
  // Asks for the health as it is now, not for the state last announced.
  if (_isDelivering || _isSearching || GetVehicleState() != VehicleState::Serviceable) return;
  _isSearching = true;
  OnEnterSearchingEvent();
}

void TaxiState::OnExitSearching() {
  if (!std::exchange(_isSearching, false)) return;
  _targetPassenger.Clear();
  OnExitSearchingEvent();
}

void TaxiState::OnSuggestPassenger(npc::TaxiPassenger* passenger) {
  // One who has been stunned is still active, but waits for no taxi any more.
  bool hasTarget = _targetPassenger && _targetPassenger->IsActive() && !_targetPassenger->IsDead() &&
                   _targetPassenger->GetState() != npc::PassengerState::Delivered;
  // A target that still waits is kept. Without one, null is accepted too and passed on to
  // listeners.
  if (!_isSearching || hasTarget) return;
  _targetPassenger = passenger;
  OnPassengerSuggestedEvent(passenger);
}

void TaxiState::OnEnterOrder(OrderPtr order) {
  if (_isSearching || _isDelivering) return;
  _isCancelOrderStarted = false;
  _isDelivering = true;
  _order = order;
  _orderStartTime = state::PlayTime();
  OnEnterOrderEvent(order);
  // An order with a time of 0 fails right here and the search starts again; the distance below is
  // then ignored, as IsOrder is false.
  OnRemainingTimeUpdated(order->Time);
  OnDistanceUpdated(order->Distance);
}

void TaxiState::OnRemainingTimeUpdated(float remainingTime) {
  if (!_isDelivering || ReportRemainingTime(remainingTime)) return;
  TryCancelOrderWithReason(OrderCancelReason::TimeOver);
  OnEnterSearching();
}

void TaxiState::OnBonusUpdated(const core::OrderBonus& bonus) {
  if (_isDelivering) _order->SetBonus(bonus);
}

void TaxiState::OnCompleteOrder() {
  if (!std::exchange(_isDelivering, false)) return;
  _order->UpdateStatus(OrderStatus::Completed);
  OnCompleteOrderEvent(_order);
}

void TaxiState::OnCancelOrder() {
  if (!std::exchange(_isDelivering, false)) return;
  _order->UpdateStatus(OrderStatus::Failed);
  OnCancelOrderEvent(_order);
}

void TaxiState::TryCancelOrderWithReason(OrderCancelReason reason) {
  if (!_isDelivering) return;
  _order->UpdateStatus(OrderStatus::Failed, reason);
  OnCancelOrder();
}

}  // namespace minigames
