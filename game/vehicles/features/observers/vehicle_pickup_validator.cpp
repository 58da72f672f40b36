/*
 * Decides whether a stand may give the player its weapon, by counting the seconds he has had a
 * vehicle since the last success. At most one stand holds a yes at a time: a yes to another stand,
 * leaving the vehicle or Dispose withdraws it. The holder's completion event comes back here, and
 * only a success starts the count anew.
 */
#include "game/vehicles/features/observers/vehicle_pickup_validator.h"

#include "game/core/config/config_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/session_timer_provider.h"
#include "game/core/time/time_scale_provider.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace vehicles {

using Self = VehiclePickupValidator;

VehiclePickupValidator::VehiclePickupValidator(core::ConfigProvider& configProvider,
                                               player::PlayerHandler& playerHandler,
                                               core::SessionTimerProvider& timerProvider,
                                               core::TimeScaleProvider& timeScaleProvider)
    : _configProvider(configProvider),
      _playerHandler(playerHandler),
      _timerProvider(timerProvider),
      _timeScaleProvider(timeScaleProvider) {
  configProvider.OnConfigUpdatedEvent.Add(this, &Self::OnConfigUpdated);
  timerProvider.OnSessionSecondChangedEvent.Add(this, &Self::OnSecond);
  playerHandler.OnPlayerVehicleExitEvent.Add(this, &Self::OnVehicleExit);
}

// The player handler is held by plain reference, so this must run while it still exists; the
// providers are asked first whether they do.
void VehiclePickupValidator::Dispose() {
  CancelCurrent();
  if (_configProvider) _configProvider->OnConfigUpdatedEvent.Remove(this, &Self::OnConfigUpdated);
  if (_timerProvider) _timerProvider->OnSessionSecondChangedEvent.Remove(this, &Self::OnSecond);
  _playerHandler.OnPlayerVehicleExitEvent.Remove(this, &Self::OnVehicleExit);
}

double VehiclePickupValidator::Cooldown() {
  return core::ConfigProvider::Config->AdConfig.RwPickupDrivingCooldown;
}

void VehiclePickupValidator::OnConfigUpdated() {
  // Only the first update fills the count up, so that the first weapon is free under the loaded
  // config too. Later ones change just the limit, which is read afresh at each question.
  _configProvider->OnConfigUpdatedEvent.Remove(this, &Self::OnConfigUpdated);
  _lastPickupTime = Cooldown();
}

void VehiclePickupValidator::OnSecond() {
  if (_playerHandler.GetCurrentVehicle() && !_timeScaleProvider->Paused()) ++_lastPickupTime;
}

bool VehiclePickupValidator::CanPickup(IVehiclePickup& item) {
  // Reaching the limit is enough: with a cooldown of 60, a count of 59 is refused and 60 is
  // accepted. A refusal leaves the stand that holds the yes alone.
  if (!_playerHandler.IsDriver() || !_playerHandler.IsExplorer() || _lastPickupTime < Cooldown())
    return false;
  // The same stand may ask again and again; returning here keeps its listener from being added
  // twice.
  if (_currentItem == &item) return true;
  CancelCurrent();  // or two stands side by side would both pay
  _currentItem = item;
  item.OnCompleted.Add(this, &Self::OnCompleted);
  return true;
}

void VehiclePickupValidator::OnCompleted(bool success) {
  if (success) _lastPickupTime = 0;
  if (_currentItem) _currentItem->OnCompleted.Remove(this, &Self::OnCompleted);
  _currentItem.Clear();
}

void VehiclePickupValidator::CancelCurrent() {
  if (_currentItem) _currentItem->CancelPendingPickup();
  // If the stand has already answered the cancelling with its own completion, the reference is
  // empty by now and this does nothing more. False leaves the count as it is, so a withdrawn
  // pickup costs no waiting time.
  OnCompleted(false);
}

static const scene::SceneObject<VehiclePickupValidator> row(
    "VehiclePickupValidator",
    [](scene::GamePlayHandler& game) {
      core::ProviderContainer& services = *game.ProviderContainer;
      return std::make_unique<Self>(*services.ConfigProvider, *game.PlayerHandler,
                                    *services.SessionTimerProvider, *services.TimeScaleProvider);
    },
    nullptr, &scene::GamePlayHandler::VehiclePickupValidator);

}  // namespace vehicles
