/*
 * Switches walking and driving input off on construction, having noted whether each was on, and
 * puts those states back on release. In between, Reset clears leftover input, but spares the
 * driving input once AllowDriving has run.
 */
#include "game/minigames/races/session/race_preview_input.h"

#include "game/player/input/player_input_manager.h"
#include "game/player/movement/player_controller.h"
#include "game/player/player_handler.h"
#include "game/vehicles/features/input/player_vehicle_input.h"
#include "game/vehicles/features/input/vehicle_input_system.h"

namespace minigames {

RacePreviewInput::RacePreviewInput(player::PlayerHandler& player)
    : _input(player.GetPlayerInputManager()),
      _walking(player.GetPlayerController()),
      _driving(dynamic_cast<vehicles::PlayerVehicleInput*>(player.GetVehicleInput())),
      _walkingEnabled(_walking->IsEnabled()),
      _drivingEnabled(_driving->IsEnabled()) {
  Reset();
  _walking->SetEnabled(false);
  _driving->SetEnabled(false);
}

void RacePreviewInput::Reset() {
  _walking->StopMovement();
  _input->ResetInput();
  if (!_allowDriving) vehicles::VehicleInputSystem::ResetInput();
}

void RacePreviewInput::AllowDriving() {
  _allowDriving = true;
  _driving->SetEnabled(true);
}

void RacePreviewInput::Release(bool resetDriving) {
  // Only the first release counts: after ReleaseForRace the destructor comes here too, and its
  // reset of the driving input must not lift the held pedal.
  if (std::exchange(_released, true)) return;
  if (_input) _input->ResetInput();
  if (resetDriving) vehicles::VehicleInputSystem::ResetInput();
  if (_walking) {
    _walking->StopMovement();
    _walking->SetEnabled(_walkingEnabled);
  }
  if (_driving) _driving->SetEnabled(_drivingEnabled);
}

}  // namespace minigames
