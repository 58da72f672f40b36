#pragma once
// The player roams the city, on foot or in a vehicle.

#include "game/state/modes/player_states.h"
#include "game/state/modes/vehicle_exit_reason.h"

namespace vehicles {
class IEnterableVehicle;
}

namespace state {

class ExplorationState : public BaseState {
 public:
  engine::Event<> OnWalkingEvent, OnDrivingEvent;
  engine::Event<PlayerPauseType> OnPauseEvent;
  engine::Event<> OnUnPauseEvent;
  engine::Event<vehicles::IEnterableVehicle*> OnTryEnterVehicleEvent;
  engine::Event<VehicleExitReason> OnTryLeaveVehicleEvent;

  bool IsWalking() const { return _isWalking; }
  bool IsDriving() const { return _isDriving; }
  bool IsPause() const { return _isPause; }
  // Seconds of game time, without the pauses that have ended; 0 when not walking or driving.
  float GetWalkingDuration() const;
  float GetDrivingDuration() const;
  // Seconds of game time that don't count for him: all pauses and looks at the map, also the present one.
  float PausedTime() const;

  // Called by the player machine.
  void OnEnterState() override;
  void Walk();
  void Drive();
  void Pause(PlayerPauseType type);
  void UnPause();
  void SetReadsMap(bool reads);
  // The screen that paused the player was closed while something else was going on.
  void UnPauseOnReturn() { _unPauseOnReturn = _isPause; }
  void OnReturned() {
    if (_unPauseOnReturn) UnPause();
  }

 private:
  void CountPause();

  float _walkingStartTime = 0, _drivingStartTime = 0, _pauseStartTime = 0;
  float _pausedTime = 0, _countedUntil = 0;
  bool _isWalking = false, _isDriving = false, _isPause = false, _readsMap = false, _unPauseOnReturn = false;
};

}  // namespace state
