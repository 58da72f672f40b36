/*
 * Keeps one job as four flags and the order they speak of, and tells listeners of each step
 * through events. The public On... methods are called from outside to report what has happened,
 * while the vehicle hooks start the waiting or stop all work when the car's condition changes.
 */
#pragma once
// The ambulance job: waiting for a call, a call that waits to be accepted, picking the patient up, delivering him.

#include "game/minigames/states/vehicle_job_state.h"

namespace minigames {

class AmbulancePatientsSettings;

class AmbulanceState final : public TransportJobState {
 public:
  AmbulanceState(JobApplicant player, const AmbulancePatientsSettings& settings);

  engine::Event<> OnEnterWaitingCallEvent, OnExitWaitingCallEvent;
  engine::Event<const AmbulanceOrderPtr&> OnEnterWaitingAcceptanceEvent;
  engine::Event<bool /*withReject*/> OnExitWaitingAcceptanceEvent;
  engine::Event<const OrderPtr&> OnEnterPickingEvent, OnEnterDeliveringEvent;  // each with its own drive
  engine::Event<const AmbulanceOrderPtr&> OnCompleteOrderEvent, OnCancelOrderEvent;

  bool IsWaitingCall() const { return _isWaitingCall; }
  bool IsWaitingAcceptance() const { return _isWaitingAcceptance; }
  bool IsPicking() const { return _isPicking; }
  bool IsDelivering() const { return _isDelivering; }
  // A call that is awaited or offered does not count yet.
  bool IsOrder() const override { return _isPicking || _isDelivering; }
  // Null until the first call is offered.
  const AmbulanceOrderPtr& Order() const { return _order; }  // offered, present or last
  float PickingStartTime() const { return _pickingStartTime; }
  float GetIncomeCallExpireTime() const;

  void OnEnterState() override;
  void OnExitState() override;
  void OnEnterWaitingCall();
  void OnExitWaitingCall();
  void OnEnterWaitingAcceptance(AmbulanceOrderPtr order);
  void OnExitWaitingAcceptance(bool withReject);
  void OnEnterPicking();
  void OnEnterDelivering();
  void OnRemainingTimeUpdated(float remainingTime);
  void OnBonusUpdated(const core::OrderBonus& bonus);
  void OnCompleteOrder();
  void OnCancelOrder();
  void TryCancelOrderWithReason(OrderCancelReason reason);

 private:
  void OnVehicleServiceable() override { OnEnterWaitingCall(); }
  // A breakdown ends the drive too, not just the waiting.
  void OnVehicleBroken() override { StopWork(OrderCancelReason::VehicleBroken); }
  void StopWork(OrderCancelReason reason);
  void EndOrder(OrderStatus status);

  // Held by reference, so the settings must outlive the state.
  const AmbulancePatientsSettings& _settings;
  AmbulanceOrderPtr _order;
  float _pickingStartTime = 0;
  // Picking and delivering are never both set: OnEnterDelivering clears the first before it sets
  // the second.
  bool _isWaitingCall = false, _isWaitingAcceptance = false, _isPicking = false, _isDelivering = false;
};

}  // namespace minigames
