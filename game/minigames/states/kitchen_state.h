/*
 * Keeps the step, the order and the last reported numbers of the job, and offers events for their
 * changes. Time and progress are not counted here: they are reported through the On... methods,
 * which store or pass them on if the step allows it. The order and the remaining time stay
 * readable after an order has ended, so check IsOrder before taking them as current.
 */
#pragma once
// The pizzeria's job, done on foot: waiting for an order, then putting it together, baking, packing and serving it.

#include "game/minigames/orders/order.h"
#include "game/minigames/states/mini_game_state.h"

namespace minigames {

// The sequence matters, because IsOrder compares with it: Cooking (4) is behind Order (2) and
// counts as part of an order, Waiting (1) does not. A new step of an order belongs after Order.
enum class KitchenSubState { None, Waiting, Order, Construction, Cooking, Packing, Delivery };

// How far the pizza in the oven is.
struct KitchenCookingState {
  std::string Title;
  float Progress = 0;    // along the gauge, 0 to 1
  float Multiplier = 0;  // of the bonus
};

class KitchenState final : public state::BaseState {
 public:
  static constexpr auto Feature = core::ProfileLevelingUnlockableFeature::ActivityKitchen;

  explicit KitchenState(JobApplicant player) : _player(std::move(player)) {}

  engine::Event<> OnEnterWaitingEvent, OnExitWaitingEvent, OnEnterConstructionEvent, OnExitConstructionEvent;
  engine::Event<> OnEnterCookingEvent, OnExitCookingEvent, OnEnterPackingEvent, OnExitPackingEvent;
  engine::Event<> OnEnterDeliveryEvent, OnExitDeliveryEvent, OnLeaveRoomEvent, OnEnterRoomEvent;
  // When the complete or cancel event is raised, _state has already been set to None, while
  // Order() still gives the order concerned.
  engine::Event<const KitchenOrderPtr&> OnEnterOrderEvent, OnCompleteOrderEvent, OnCancelOrderEvent;
  engine::Event<float> OnRemainingTimeUpdatedEvent, OnCompletionPercentUpdatedEvent,
      OnLeavePercentUpdatedEvent;
  engine::Event<int> OnConstructionIngredientCompleteEvent;
  engine::Event<const KitchenCookingState&> OnCookingStateUpdatedEvent;

  // Only the unlock counts here, not whether the player is on foot. The function must be set, as
  // calling an empty std::function throws.
  bool IsValid() const { return _player.featureUnlocked(Feature); }
  bool IsWaiting() const { return _state == KitchenSubState::Waiting; }
  bool IsOrder() const { return _state >= KitchenSubState::Order; }
  bool IsConstruction() const { return _state == KitchenSubState::Construction; }
  bool IsCooking() const { return _state == KitchenSubState::Cooking; }
  bool IsPacking() const { return _state == KitchenSubState::Packing; }
  bool IsDelivery() const { return _state == KitchenSubState::Delivery; }
  const KitchenOrderPtr& Order() const { return _order; }  // the present one, or the last
  float RemainingTime() const { return _remainingTime; }
  float OrderStartTime() const { return _orderStartTime; }
  bool IsOutOfRoom() const { return _isOutOfRoom; }
  float LeaveStartTime() const { return _leaveStartTime; }
  float LeavePercent() const { return _leavePercent; }

  void OnEnterState() override;
  void OnExitState() override;
  // For Waiting, and for Construction to Delivery.
  void OnEnterSimpleState(KitchenSubState step);
  // Ignored unless the given step is the current one, so a late exit cannot end the step that
  // followed.
  void OnExitSimpleState(KitchenSubState step);
  void OnEnterOrder(KitchenOrderPtr order);
  void OnRemainingTimeUpdated(float remainingTime);
  void OnCompletionPercentUpdated(float percent);
  void OnConstructionIngredientComplete(int index);
  void OnCookingStateUpdated(const KitchenCookingState& cooking);
  void OnBonusUpdated(const core::OrderBonus& bonus);
  void OnCompleteOrder();
  void OnCancelOrder();
  void TryCancelOrderWithReason(OrderCancelReason reason);
  void OnLeaveRoom();
  void OnEnterRoom();
  void OnLeavePercentUpdated(float percent);

 private:
  // Raises the event only and leaves _state alone, so callers change _state first.
  void Announce(KitchenSubState step, bool entered);

  const JobApplicant _player;
  KitchenOrderPtr _order;
  KitchenSubState _state = KitchenSubState::None;
  float _remainingTime = 0, _orderStartTime = 0, _leaveStartTime = 0, _leavePercent = 0;
  // While this is false, OnLeavePercentUpdated drops its reports.
  bool _isOutOfRoom = false;
};

}  // namespace minigames
