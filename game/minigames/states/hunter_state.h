#pragma once
// The police hunter's job: waiting for a call, deciding on it, the hunt. During a hunt the car does not matter: he may
// leave it, and it may break.

#include "game/minigames/states/vehicle_job_state.h"

namespace minigames {

class HunterSettings;

enum class HunterSubState { None, WaitingCall, WaitingDecision, Order };

class HunterState final : public VehicleJobState {
 public:
  // `quit` ends the job, when a hunt is over and he sits in no police car.
  HunterState(std::function<void()> quit, JobApplicant player, const HunterSettings& settings);

  engine::Event<> OnEnterWaitingCallEvent, OnExitWaitingCallEvent;
  engine::Event<const HunterOrderPtr&> OnEnterWaitingDecisionEvent;
  engine::Event<bool /*withReject*/> OnExitWaitingDecisionEvent;
  engine::Event<const HunterOrderPtr&> OnEnterOrderEvent, OnCompleteOrderEvent, OnCancelOrderEvent;
  engine::Event<float> OnRemainingDistanceUpdatedEvent;  // metres to the edge of the zone
  engine::Event<> OnEnterSearchingZoneEvent, OnExitSearchingZoneEvent;
  engine::Event<int /*target*/, float /*0 to 1*/> OnUpdateTargetHealthEvent;

  bool IsWaitingCall() const { return _state == HunterSubState::WaitingCall; }
  bool IsWaitingDecision() const { return _state == HunterSubState::WaitingDecision; }
  bool IsOrder() const { return _state == HunterSubState::Order; }
  const HunterOrderPtr& Order() const { return _order; }  // offered, present or last
  float OrderStartTime() const { return _orderStartTime; }
  float RemainingDistance() const { return _remainingDistance; }
  float GetIncomeCallExpireTime() const;

  void SetVehicle(vehicles::IEnterableVehicle* vehicle) override;
  void ReinitializeVehicle() { TakePlayersVehicle(); }

  void OnEnterState() override;
  void OnExitState() override;
  void OnEnterAfterCompletion();
  void OnEnterWaitingCall();
  void OnExitWaitingCall();
  void OnEnterWaitingDecision(HunterOrderPtr order);
  void OnExitWaitingDecision(bool withReject);
  void OnEnterOrder();
  void OnRemainingTimeUpdated(float remainingTime);
  void OnRemainingDistanceUpdated(float distance);
  void OnUpdateTargetHealth(int id, float health);
  void OnBonusUpdated(const core::OrderBonus& bonus);
  void OnCompleteOrder();
  void OnCancelOrder();
  void TryCancelOrderWithReason(OrderCancelReason reason);

 private:
  void OnVehicleStateUpdated(VehicleState vehicleState) override;
  void OnVehicleServiceable() override { OnEnterWaitingCall(); }
  void OnVehicleBroken() override { StopWaiting(); }
  void StopWaiting();
  // Both tell whether anything has changed.
  bool Enter(HunterSubState step) { return std::exchange(_state, step) != step; }
  bool Leave(HunterSubState step) { return _state == step && Enter(HunterSubState::None); }

  const std::function<void()> _quit;
  const HunterSettings& _settings;
  HunterOrderPtr _order;
  HunterSubState _state = HunterSubState::None;
  float _orderStartTime = 0, _remainingDistance = 0;
  bool _inSearchingZone = false;
};

}  // namespace minigames
