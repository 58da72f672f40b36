/*
 * Moves an order along by flags: a step tests them, changes them and then raises its event, so a
 * late or repeated report changes nothing. Completing and cancelling meet in EndOrder, which gives
 * both drives the same status. _order stays set afterwards, so the last one can still be read.
 */
#include "game/minigames/states/ambulance_state.h"

#include "game/minigames/jobs/job_manager_data.h"
#include "game/state/modes/play_time.h"

namespace minigames {

AmbulanceState::AmbulanceState(JobApplicant player, const AmbulancePatientsSettings& settings)
    : TransportJobState(std::move(player), core::MiniGameType::Ambulance,
                        core::ProfileLevelingUnlockableFeature::ActivityAmbulance,
                        settings.brokenVehicleHealthPercent),
      _settings(settings) {}

float AmbulanceState::GetIncomeCallExpireTime() const { return _settings.incomeCallExpireTime; }

void AmbulanceState::OnEnterState() {
  BaseState::OnEnterState();
  _vehicleState = VehicleState::None;
  _isCancelOrderStarted = _isWaitingCall = _isWaitingAcceptance = _isPicking = _isDelivering = false;
  // Comes last: a serviceable vehicle leads to OnEnterWaitingCall, which does nothing while an old
  // flag still stands.
  TakePlayersVehicle();
}

void AmbulanceState::OnExitState() {
  StopWork(OrderCancelReason::PlayerQuitVehicle);
  DropVehicle();
  BaseState::OnExitState();
}

void AmbulanceState::StopWork(OrderCancelReason reason) {
  // Each of the three does nothing unless its own step is on, so this can be called at any moment.
  OnExitWaitingCall();
  OnExitWaitingAcceptance(false);
  TryCancelOrderWithReason(reason);
}

// --- calls ---

void AmbulanceState::OnEnterWaitingCall() {
  if (IsOrder() || _isWaitingCall || GetVehicleState() != VehicleState::Serviceable) return;
  _isWaitingCall = true;
  OnEnterWaitingCallEvent();
}

void AmbulanceState::OnExitWaitingCall() {
  if (std::exchange(_isWaitingCall, false)) OnExitWaitingCallEvent();
}

void AmbulanceState::OnEnterWaitingAcceptance(AmbulanceOrderPtr order) {
  if (_isWaitingAcceptance || IsOrder()) return;
  // The offer does not end the waiting for a call; OnExitWaitingCall does that.
  _order = std::move(order);
  _isWaitingAcceptance = true;
  OnEnterWaitingAcceptanceEvent(_order);
}

void AmbulanceState::OnExitWaitingAcceptance(bool withReject) {
  if (std::exchange(_isWaitingAcceptance, false)) OnExitWaitingAcceptanceEvent(withReject);
}

// --- the two drives ---

void AmbulanceState::OnEnterPicking() {
  if (IsOrder()) return;
  _isPicking = true;
  _pickingStartTime = state::PlayTime();
  _isCancelOrderStarted = false;
  OnEnterPickingEvent(_order->PickingOrder);
  OnRemainingTimeUpdated(_order->PickingOrder->Time);
  OnDistanceUpdated(_order->PickingOrder->Distance);
}

// The doors may close after the order has been cancelled: there is nobody to deliver then.
void AmbulanceState::OnEnterDelivering() {
  if (!std::exchange(_isPicking, false)) return;
  _isDelivering = true;
  OnEnterDeliveringEvent(_order->DeliveringOrder);
  OnDistanceUpdated(_order->DeliveringOrder->Distance);
}

void AmbulanceState::OnRemainingTimeUpdated(float remainingTime) {
  // ReportRemainingTime returns false once the time is up. The cancel clears both drive flags,
  // without which OnEnterWaitingCall would refuse.
  if (!IsOrder() || ReportRemainingTime(remainingTime)) return;
  TryCancelOrderWithReason(OrderCancelReason::TimeOver);
  OnEnterWaitingCall();
}

// --- the end of an order ---

void AmbulanceState::OnBonusUpdated(const core::OrderBonus& bonus) {
  if (!_isDelivering) return;
  // Has to come before OnCompleteOrder, which clears the flag tested here. The delivery works out
  // the amount and the picking drive copies it: a price of 45 and a multiplier of 0.2 give 9 in
  // both.
  _order->DeliveringOrder->SetBonus(bonus);
  _order->PickingOrder->OrderBonus = bonus;
  _order->PickingOrder->Bonus = _order->DeliveringOrder->Bonus;
}

void AmbulanceState::EndOrder(OrderStatus status) {
  // The flags go down before the events, so a listener that cancels again finds no order.
  _isPicking = _isDelivering = false;
  _order->DeliveringOrder->UpdateStatus(status);
  _order->PickingOrder->UpdateStatus(status);
}

void AmbulanceState::OnCompleteOrder() {
  if (!_isDelivering) return;
  EndOrder(OrderStatus::Completed);
  OnCompleteOrderEvent(_order);
}

void AmbulanceState::OnCancelOrder() {
  if (!IsOrder()) return;
  EndOrder(OrderStatus::Failed);
  OnCancelOrderEvent(_order);
}

void AmbulanceState::TryCancelOrderWithReason(OrderCancelReason reason) {
  if (!IsOrder()) return;
  // The reason is stored before OnCancelOrder raises the event, so listeners can read it there.
  _order->CancelReason = reason;
  _order->PickingOrder->UpdateStatus(OrderStatus::Failed, reason);
  _order->DeliveringOrder->UpdateStatus(OrderStatus::Failed, reason);
  OnCancelOrder();
}

}  // namespace minigames
