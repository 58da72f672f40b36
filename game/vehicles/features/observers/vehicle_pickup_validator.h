#pragma once
// Rations the weapons that the player takes by driving through their stands: between two of them he must have
// driven for a while. The first one is free at once.

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/state/modes/vehicle_exit_reason.h"

namespace player {
class PlayerHandler;
}

namespace vehicles {

// What the validator needs of a stand.
class IVehiclePickup {
 public:
  virtual ~IVehiclePickup() = default;
  engine::Event<bool> OnCompleted;  // whether he has got the weapon
  virtual void CancelPendingPickup() = 0;
};

class VehiclePickupValidator : public engine::Tracked {
 public:
  VehiclePickupValidator(core::ConfigProvider& configProvider, player::PlayerHandler& playerHandler,
                         core::SessionTimerProvider& timerProvider,
                         core::TimeScaleProvider& timeScaleProvider);
  void Dispose();

  // Asked by a stand that his vehicle has reached. A yes holds until the stand completes or he gets out.
  bool CanPickup(IVehiclePickup& item);

 private:
  static double Cooldown();
  void OnConfigUpdated();
  void OnSecond();
  void OnVehicleExit(state::VehicleExitReason) { CancelCurrent(); }
  void OnCompleted(bool success);
  void CancelCurrent();

  engine::Ref<core::ConfigProvider> _configProvider;
  player::PlayerHandler& _playerHandler;
  engine::Ref<core::SessionTimerProvider> _timerProvider;
  engine::Ref<core::TimeScaleProvider> _timeScaleProvider;
  engine::Ref<IVehiclePickup> _currentItem;
  double _lastPickupTime = Cooldown();  // seconds driven since the last one
};

}  // namespace vehicles
