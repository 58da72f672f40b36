/*
 * Holds the taxi's two activities as flags, next to the suggested passenger and the order. The
 * vehicle, the remaining time and the distance live in the base classes, which call back into this
 * class through IsOrder and the two private vehicle hooks.
 */
#pragma once
// The taxi job: searching for a passenger, or delivering one. In a broken taxi it does neither.

#include "game/minigames/states/vehicle_job_state.h"

namespace npc {
class TaxiPassenger;
}

namespace minigames {

class TaxiPassengersSettings;

class TaxiState final : public TransportJobState {
 public:
  TaxiState(JobApplicant player, const TaxiPassengersSettings& settings);

  engine::Event<> OnEnterSearchingEvent, OnExitSearchingEvent;
  engine::Event<const OrderPtr&> OnEnterOrderEvent, OnCompleteOrderEvent, OnCancelOrderEvent;
  engine::Event<npc::TaxiPassenger*> OnPassengerSuggestedEvent;  // null: nobody waits

  bool IsSearching() const { return _isSearching; }
  bool IsDelivering() const { return _isDelivering; }
  // Lets the base class drop distance reports that come outside an order.
  bool IsOrder() const override { return _isDelivering; }
  const OrderPtr& Order() const { return _order; }  // the present one, or the last
  float OrderStartTime() const { return _orderStartTime; }
  const engine::Ref<npc::TaxiPassenger>& TargetPassenger() const { return _targetPassenger; }  // suggested

  void OnEnterState() override;
  void OnExitState() override;
  void OnEnterSearching();
  void OnExitSearching();
  void OnSuggestPassenger(npc::TaxiPassenger* passenger);
  void OnEnterOrder(OrderPtr order);
  void OnRemainingTimeUpdated(float remainingTime);
  void OnBonusUpdated(const core::OrderBonus& bonus);
  void OnCompleteOrder();
  void OnCancelOrder();
  void TryCancelOrderWithReason(OrderCancelReason reason);

 private:
  // Called by the base class when the vehicle's state changes to Serviceable, so a repair resumes
  // the search without a further call.
  void OnVehicleServiceable() override { OnEnterSearching(); }
  void OnVehicleBroken() override;

  OrderPtr _order;
  engine::Ref<npc::TaxiPassenger> _targetPassenger;
  float _orderStartTime = 0;
  // Never both true: each activity refuses to start while the other runs.
  bool _isSearching = false, _isDelivering = false;
};

}  // namespace minigames
