#pragma once
// What the taxi, the ambulance and the hunter share: a vehicle that may break down and be repaired. Everybody reads
// the states and listens to them; only the MiniGameMachine calls their On... steps.

#include "game/minigames/orders/order.h"
#include "game/minigames/states/mini_game_state.h"

namespace scene {
class IDamage;
}

namespace minigames {

ENGINE_ENUM(VehicleState, None = -1, Serviceable, Broken);

class VehicleJobState : public state::BaseState, public IMiniGameInTransport, public IMiniGameState {
 public:
  engine::Event<VehicleState> OnVehicleStateUpdatedEvent;
  engine::Event<float> OnRemainingTimeUpdatedEvent;

  // The job is open to him, and he drives one of its vehicles.
  bool IsValid() const;
  core::ProfileLevelingUnlockableFeature Feature() const { return _feature; }
  core::MiniGameType MiniGameType() const final { return _type; }
  float RemainingTime() const { return _remainingTime; }  // seconds, as last reported

  vehicles::IEnterableVehicle* GetVehicle() const final;
  void SetVehicle(vehicles::IEnterableVehicle* vehicle) override;
  bool IsPlayerInVehicle() const;
  VehicleState KnownVehicleState() const { return _vehicleState; }  // as last announced
  VehicleState GetVehicleState() const;                             // by its health now
  void RepairVehicle();

  bool IsExitLocked() const final { return _isExitLocked; }
  void LockExit() final { _isExitLocked = true; }
  void UnlockExit() final { _isExitLocked = false; }

 protected:
  // The vehicle is broken below this share of its health.
  VehicleJobState(JobApplicant player, core::MiniGameType type,
                  core::ProfileLevelingUnlockableFeature feature, float brokenHealthPercent);

  virtual void OnVehicleStateUpdated(VehicleState vehicleState);
  virtual void OnVehicleServiceable() = 0;
  virtual void OnVehicleBroken() = 0;
  void TakePlayersVehicle() { SetVehicle(_player.currentVehicle()); }
  void DropVehicle();
  // False when the time is up.
  bool ReportRemainingTime(float seconds);

  VehicleState _vehicleState = VehicleState::None;

 private:
  void OnVehicleDamaged() { OnVehicleStateUpdated(GetVehicleState()); }

  const JobApplicant _player;
  const core::MiniGameType _type;
  const core::ProfileLevelingUnlockableFeature _feature;
  const float _brokenHealthPercent;
  engine::Ref<vehicles::IEnterableVehicle> _vehicle;
  engine::Ref<scene::IDamage> _damage;
  float _remainingTime = 0;
  bool _isExitLocked = false;
};

// The jobs that carry somebody. Who gets out in the middle of an order has some seconds to get in again; the job's
// handler counts them down.
class TransportJobState : public VehicleJobState {
 public:
  engine::Event<float> OnCancelOrderTimerStartedEvent, OnCancelOrderTimerUpdatedEvent;  // seconds left
  engine::Event<> OnCancelOrderTimerStoppedEvent;
  engine::Event<float> OnDistanceUpdatedEvent;

  virtual bool IsOrder() const = 0;
  float Distance() const { return _distance; }  // metres to go, as last reported

  bool IsCancelOrderStarted() const { return _isCancelOrderStarted; }
  float CancelOrderStartTime() const { return _cancelOrderStartTime; }
  float CancelOrderRemainingTime() const { return _cancelOrderRemainingTime; }
  void StartOrderCancelTimer(float remainingTime);
  void UpdateOrderCancelTime(float remainingTime);
  void StopOrderCancelTimer();

  void OnDistanceUpdated(float distance);

 protected:
  using VehicleJobState::VehicleJobState;
  bool _isCancelOrderStarted = false;

 private:
  float _distance = 0, _cancelOrderStartTime = 0, _cancelOrderRemainingTime = 0;
};

}  // namespace minigames
