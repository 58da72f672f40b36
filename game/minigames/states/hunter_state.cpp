/*
 * Runs the job on a single step value, and a step's event is raised only when that value has
 * really moved, so repeated calls stay silent. While a hunt is on, news of the vehicle is dropped;
 * OnEnterAfterCompletion then takes the vehicle anew or quits the job.
 */
#include "game/minigames/states/hunter_state.h"

#include <limits>

#include "game/minigames/jobs/job_manager_data.h"
#include "game/state/modes/play_time.h"

namespace minigames {

using Step = HunterSubState;

HunterState::HunterState(std::function<void()> quit, JobApplicant player, const HunterSettings& settings)
    : VehicleJobState(std::move(player), core::MiniGameType::Hunter,
                      core::ProfileLevelingUnlockableFeature::ActivityHunter,
                      settings.brokenVehicleHealthPercent),
      _quit(std::move(quit)),
      _settings(settings) {}

float HunterState::GetIncomeCallExpireTime() const { return _settings.incomeCallExpireTime; }

void HunterState::OnEnterState() {
  BaseState::OnEnterState();
  // The step is reset first, as taking a serviceable vehicle can start the waiting at once.
  _state = Step::None;
  ReinitializeVehicle();
}

void HunterState::OnExitState() {
  StopWaiting();
  OnCancelOrder();
  DropVehicle();
  BaseState::OnExitState();
}

void HunterState::SetVehicle(vehicles::IEnterableVehicle* vehicle) {
  // Nothing of the last vehicle's condition may carry over to the new one.
  _vehicleState = VehicleState::None;
  VehicleJobState::SetVehicle(vehicle);
}

void HunterState::OnVehicleStateUpdated(VehicleState vehicleState) {
  // Damage done during a hunt is passed over here and is seen when the vehicle is taken again
  // afterwards.
  if (!IsOrder()) VehicleJobState::OnVehicleStateUpdated(vehicleState);
}

void HunterState::StopWaiting() {
  OnExitWaitingCall();
  OnExitWaitingDecision(false);
}

void HunterState::OnEnterAfterCompletion() { IsValid() ? ReinitializeVehicle() : _quit(); }

// --- calls ---

void HunterState::OnEnterWaitingCall() {
  if (Enter(Step::WaitingCall)) OnEnterWaitingCallEvent();
}

void HunterState::OnExitWaitingCall() {
  if (Leave(Step::WaitingCall)) OnExitWaitingCallEvent();
}

void HunterState::OnEnterWaitingDecision(HunterOrderPtr order) {
  // Enter accepts any other step, WaitingCall too, and raises no exit event for it.
  // OnExitWaitingCall does nothing once the step has moved on, so it has to be called before this.
  if (!Enter(Step::WaitingDecision)) return;
  _order = std::move(order);
  OnEnterWaitingDecisionEvent(_order);
}

void HunterState::OnExitWaitingDecision(bool withReject) {
  if (Leave(Step::WaitingDecision)) OnExitWaitingDecisionEvent(withReject);
}

// --- the hunt ---

void HunterState::OnEnterOrder() {
  if (!Enter(Step::Order)) return;
  _orderStartTime = state::PlayTime();
  _remainingDistance = std::numeric_limits<float>::infinity();  // until the first report
  OnEnterOrderEvent(_order);
}

void HunterState::OnRemainingTimeUpdated(float remainingTime) {
  if (!IsOrder() || ReportRemainingTime(remainingTime)) return;
  TryCancelOrderWithReason(OrderCancelReason::TimeOver);
  OnEnterAfterCompletion();
}

void HunterState::OnRemainingDistanceUpdated(float distance) {
  if (!IsOrder()) return;
  // With reports of 10, 0, 0 and 5 the second enters the zone, as 10 was away, the third is silent
  // and the fourth leaves. The infinity set in OnEnterOrder counts as away, so a first report of 0
  // enters too.
  bool wasAway = std::exchange(_remainingDistance, distance) > 0;
  OnRemainingDistanceUpdatedEvent(distance);
  bool isInside = distance <= 0;
  // The flag may still tell of the last hunt's zone, and he may have reached this one while the call rang.
  bool wasInside = std::exchange(_inSearchingZone, isInside);
  if (isInside && wasAway) OnEnterSearchingZoneEvent();
  if (!isInside && wasInside) OnExitSearchingZoneEvent();
}

void HunterState::OnUpdateTargetHealth(int id, float health) {
  if (IsOrder()) OnUpdateTargetHealthEvent(id, health);
}

void HunterState::OnBonusUpdated(const core::OrderBonus& bonus) {
  if (IsOrder()) _order->Order->SetBonus(bonus);
}

void HunterState::OnCompleteOrder() {
  // The step is left first, so an order ends once and a cancel from a listener finds nothing.
  if (!Leave(Step::Order)) return;
  _order->Order->UpdateStatus(OrderStatus::Completed);
  OnCompleteOrderEvent(_order);
}

void HunterState::OnCancelOrder() {
  if (!Leave(Step::Order)) return;
  _order->Order->UpdateStatus(OrderStatus::Failed);
  OnCancelOrderEvent(_order);
}

void HunterState::TryCancelOrderWithReason(OrderCancelReason reason) {
  if (!IsOrder()) return;
  // The reason goes in before OnCancelOrder, which raises the event.
  _order->Order->UpdateStatus(OrderStatus::Failed, reason);
  OnCancelOrder();
}

}  // namespace minigames
