/*
 * Switches the parts of the driving screen on and off to suit what is being driven. Init has to
 * come first, since it stores the machines and the observer that the rest relies on. AddListeners
 * then ties their events to the small handlers here, and RemoveListeners drops them together. The
 * handlers share two facts: whether the vehicle has an ejection point, and whether the exit
 * buttons are suspended.
 */
#include "game/vehicles/features/hud/vehicle_screen.h"

#include "engine/ui/graphic.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/screens/game_screen.h"
#include "game/state/events/event_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"
#include "game/ui/widgets/shiftable_control.h"
#include "game/vehicles/features/extras/vehicle_music_player.h"
#include "game/vehicles/features/hud/reload_shade.h"
#include "game/vehicles/features/hud/take_off_tip.h"
#include "game/vehicles/features/input/vehicle_input_system.h"
#include "game/vehicles/features/observers/player_vehicle_observer.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace vehicles {

using Self = VehicleScreen;

void VehicleScreen::Init(VehicleMusicPlayer& musicPlayer, PlayerVehicleObserver& playerVehicleObserver,
                         state::SaveMachine& saveMachine, state::EventMachine& eventMachine) {
  _musicPlayer = musicPlayer;
  _playerVehicleObserver = playerVehicleObserver;
  _saveMachine = &saveMachine;
  _eventMachine = &eventMachine;
  // Both shades keep a reference to the observer and ask it whenever they update, so it must
  // outlive them.
  primaryReload->secondsLeft = [&playerVehicleObserver] { return playerVehicleObserver.PrimaryReload(); };
  stompReload->secondsLeft = [&playerVehicleObserver] { return playerVehicleObserver.StompReload(); };
  RefreshMusic();
}

// Call it after Init, as the machines are used here without a check.
void VehicleScreen::AddListeners() {
  _listening.Add(_saveMachine->VehicleMusicStorage->OnLoadedEvent, this, &Self::RefreshMusic);
  _listening.Add(_musicPlayer->OnMusicStateChanged, this, &Self::OnMusicStateChanged);
  PlayerVehicleObserver& driving = *_playerVehicleObserver;
  _listening.Add(driving.OnWeaponPrimaryShowEvent, this, &Self::ShowPrimary);
  _listening.Add(driving.OnWeaponPrimaryHideEvent, this, &Self::HidePrimary);
  _listening.Add(driving.OnWeaponSecondaryShowEvent, this, &Self::ShowSecondary);
  _listening.Add(driving.OnWeaponSecondaryHideEvent, this, &Self::HideSecondary);
  _listening.Add(driving.OnVehicleTypeChangedEvent, this, &Self::OnVehicleTypeChanged);
  _listening.Add(driving.OnVehicleEnteredEvent, this, &Self::OnVehicleEntered);
}

void VehicleScreen::RemoveListeners() { _listening.Clear(); }

void VehicleScreen::RefreshMusic() {
  musicButton->SetSprite(_musicPlayer->IsMusicOn() ? musicOnSprite : musicOffSprite);
}

void VehicleScreen::ShowPrimary() { firePrimaryButton->SetActive(true); }
void VehicleScreen::HidePrimary() { firePrimaryButton->SetActive(false); }

void VehicleScreen::SetSecondary(bool shown) {
  fireSecondaryButton->SetActive(shown);
  // The neighbours make room while the secondary button shows and move back when it goes.
  for (auto& neighbour : secondaryFireNeighbours) neighbour->SetShifted(shown);
}

// Each set is compared with the new type, so the old one goes off in the same call. A type that is
// not named here leaves them all off.
void VehicleScreen::OnVehicleTypeChanged(VehicleType type) {
  carControls->SetActive(type == VehicleType::Car || type == VehicleType::Boat);
  helicopterControls->SetActive(type == VehicleType::Helicopter);
  planeControls->SetActive(type == VehicleType::Plane);
  robotControls->SetActive(type == VehicleType::Robot);
  dragonControls->SetActive(type == VehicleType::Dragon);
}

// The window may change its size while he aims.
void VehicleScreen::OnUpdate() {
  if (robotControls->IsActive())
    VehicleInputSystem::SetCrosshairPosition(robotCrosshair->ScreenRect().Center());
}

void VehicleScreen::OnVehicleEntered(IEnterableVehicle& vehicle) {
  _hasEjection = vehicle.GetVehicle() && vehicle.GetVehicle()->GetEjectionPoint();
  // Entering a vehicle while the exits are suspended must not bring the button back; _hasEjection
  // remembers it for SetExitControlsVisible.
  ejectionButton->SetActive(_hasEjection && !_suspendedExitButton);
  takeOffTip->SetVehicle(vehicle.GetVehicle());
}

void VehicleScreen::SetExitControlsVisible(bool visible) {
  // These tests ask whether a value is stored, not whether it is true: a stored false still means
  // suspended.
  if (visible && !_suspendedExitButton) return;
  // Stored at the first hiding only. A second one would find the button already off and remember
  // that instead.
  if (!_suspendedExitButton) _suspendedExitButton = exitButton->IsActiveSelf();
  exitButton->SetActive(visible && *_suspendedExitButton);
  // Ejection is not restored from memory but from the current vehicle, which may have changed in
  // the meantime.
  ejectionButton->SetActive(visible && _hasEjection);
  if (visible) _suspendedExitButton.reset();
}

void VehicleScreen::OnControlClick(const std::string& name) {
  if (_eventMachine) _eventMachine->FireControlClick(name);
}

static const scene::GameScreen<VehicleScreen> row("VehicleScreen", [](scene::GamePlayHandler& game,
                                                                      Self& self) {
  self.Init(*game.Find<VehicleMusicPlayer>(), *game.Find<PlayerVehicleObserver>(), *game.SaveMachine,
            *game.EventMachine);
});

}  // namespace vehicles
