/*
 * Moves the kitchen job from step to step and tells listeners of each change. The current step
 * sits in _state, and a report that does not fit it is dropped. Leaving a step sets _state to None
 * before the event goes out, so a listener already finds the step over. After a completed or
 * cancelled order the caller has to enter Waiting again; only when the time runs out is that done
 * here.
 */
#include "game/minigames/states/kitchen_state.h"

#include "game/state/modes/play_time.h"

namespace minigames {

using Step = KitchenSubState;

void KitchenState::OnEnterState() {
  BaseState::OnEnterState();
  OnEnterSimpleState(Step::Waiting);
}

void KitchenState::OnExitState() {
  // Each of these two calls does nothing unless _state fits it, so the current step gets its
  // closing events before the base state ends.
  OnExitSimpleState(Step::Waiting);
  OnCancelOrder();
  BaseState::OnExitState();
}

void KitchenState::OnEnterSimpleState(Step step) {
  // Entering the current step again raises nothing. The step that is replaced gets no exit event
  // here.
  if (std::exchange(_state, step) != step) Announce(step, true);
}

void KitchenState::OnExitSimpleState(Step step) {
  if (_state != step) return;
  _state = Step::None;
  Announce(step, false);
}

void KitchenState::Announce(Step step, bool entered) {
  switch (step) {
    case Step::Waiting:
      return entered ? OnEnterWaitingEvent() : OnExitWaitingEvent();
    case Step::Construction:
      return entered ? OnEnterConstructionEvent() : OnExitConstructionEvent();
    case Step::Cooking:
      return entered ? OnEnterCookingEvent() : OnExitCookingEvent();
    case Step::Packing:
      return entered ? OnEnterPackingEvent() : OnExitPackingEvent();
    case Step::Delivery:
      return entered ? OnEnterDeliveryEvent() : OnExitDeliveryEvent();
    // Order has no enter or exit event in this switch; OnEnterOrder, OnCompleteOrder and
    // OnCancelOrder announce it themselves.
    default:
      return;
  }
}

// --- an order ---

void KitchenState::OnEnterOrder(KitchenOrderPtr order) {
  if (std::exchange(_state, Step::Order) == Step::Order) return;
  _order = std::move(order);
  _orderStartTime = state::PlayTime();
  // Set before the event, so a listener that reads RemainingTime does not get what was left of the
  // last order.
  _remainingTime = _order->Time;
  OnEnterOrderEvent(_order);
}

void KitchenState::OnRemainingTimeUpdated(float remainingTime) {
  if (!IsOrder()) return;
  _remainingTime = remainingTime;
  OnRemainingTimeUpdatedEvent(remainingTime);
  if (remainingTime > 0) return;
  TryCancelOrderWithReason(OrderCancelReason::TimeOver);
  OnEnterSimpleState(Step::Waiting);
}

void KitchenState::OnCompletionPercentUpdated(float percent) {
  if (IsOrder()) OnCompletionPercentUpdatedEvent(percent);
}

void KitchenState::OnConstructionIngredientComplete(int index) {
  if (IsConstruction()) OnConstructionIngredientCompleteEvent(index);
}

void KitchenState::OnCookingStateUpdated(const KitchenCookingState& cooking) {
  if (IsCooking()) OnCookingStateUpdatedEvent(cooking);
}

void KitchenState::OnBonusUpdated(const core::OrderBonus& bonus) {
  if (IsOrder()) _order->SetBonus(bonus);
}

void KitchenState::OnCompleteOrder() {
  if (!IsDelivery()) return;
  _order->UpdateStatus(OrderStatus::Completed);
  OnExitSimpleState(Step::Delivery);
  OnCompleteOrderEvent(_order);
}

void KitchenState::OnCancelOrder() {
  if (!IsOrder()) return;
  _order->UpdateStatus(OrderStatus::Failed);
  // The step is passed by value, so a cancelled Cooking still gets its exit event after _state has
  // become None.
  OnExitSimpleState(_state);
  OnCancelOrderEvent(_order);
}

void KitchenState::TryCancelOrderWithReason(OrderCancelReason reason) {
  if (!IsOrder()) return;
  _order->UpdateStatus(OrderStatus::Failed, reason);
  OnCancelOrder();
}

// --- the room ---

void KitchenState::OnLeaveRoom() {
  if (!IsActive()) return;
  _leaveStartTime = state::PlayTime();
  _isOutOfRoom = true;
  OnLeaveRoomEvent();
}

void KitchenState::OnEnterRoom() {
  // The flag is read and cleared at once, so coming in without having left raises nothing.
  if (IsActive() && std::exchange(_isOutOfRoom, false)) OnEnterRoomEvent();
}

void KitchenState::OnLeavePercentUpdated(float percent) {
  if (!_isOutOfRoom) return;
  _leavePercent = percent;
  OnLeavePercentUpdatedEvent(percent);
}

}  // namespace minigames
