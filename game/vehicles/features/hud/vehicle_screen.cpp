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
  primaryReload->secondsLeft = [&playerVehicleObserver] { return playerVehicleObserver.PrimaryReload(); };
  stompReload->secondsLeft = [&playerVehicleObserver] { return playerVehicleObserver.StompReload(); };
  RefreshMusic();
}

void VehicleScreen::AddListeners() {
  _saveMachine->VehicleMusicStorage->OnLoadedEvent.Add(this, &Self::RefreshMusic);
  _musicPlayer->OnMusicStateChanged.Add(this, &Self::OnMusicStateChanged);
  PlayerVehicleObserver& driving = *_playerVehicleObserver;
  driving.OnWeaponPrimaryShowEvent.Add(this, &Self::ShowPrimary);
  driving.OnWeaponPrimaryHideEvent.Add(this, &Self::HidePrimary);
  driving.OnWeaponSecondaryShowEvent.Add(this, &Self::ShowSecondary);
  driving.OnWeaponSecondaryHideEvent.Add(this, &Self::HideSecondary);
  driving.OnVehicleTypeChangedEvent.Add(this, &Self::OnVehicleTypeChanged);
  driving.OnVehicleEnteredEvent.Add(this, &Self::OnVehicleEntered);
}

void VehicleScreen::RemoveListeners() {
  if (!_musicPlayer || !_playerVehicleObserver) return;
  _saveMachine->VehicleMusicStorage->OnLoadedEvent.Remove(this, &Self::RefreshMusic);
  _musicPlayer->OnMusicStateChanged.Remove(this, &Self::OnMusicStateChanged);
  PlayerVehicleObserver& driving = *_playerVehicleObserver;
  driving.OnWeaponPrimaryShowEvent.Remove(this, &Self::ShowPrimary);
  driving.OnWeaponPrimaryHideEvent.Remove(this, &Self::HidePrimary);
  driving.OnWeaponSecondaryShowEvent.Remove(this, &Self::ShowSecondary);
  driving.OnWeaponSecondaryHideEvent.Remove(this, &Self::HideSecondary);
  driving.OnVehicleTypeChangedEvent.Remove(this, &Self::OnVehicleTypeChanged);
  driving.OnVehicleEnteredEvent.Remove(this, &Self::OnVehicleEntered);
}

void VehicleScreen::RefreshMusic() {
  musicButton->SetSprite(_musicPlayer->IsMusicOn() ? musicOnSprite : musicOffSprite);
}

void VehicleScreen::ShowPrimary() { firePrimaryButton->SetActive(true); }
void VehicleScreen::HidePrimary() { firePrimaryButton->SetActive(false); }

void VehicleScreen::SetSecondary(bool shown) {
  fireSecondaryButton->SetActive(shown);
  for (auto& neighbour : secondaryFireNeighbours) neighbour->SetShifted(shown);
}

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
  ejectionButton->SetActive(_hasEjection && !_suspendedExitButton);
  takeOffTip->SetVehicle(vehicle.GetVehicle());
}

void VehicleScreen::SetExitControlsVisible(bool visible) {
  if (visible && !_suspendedExitButton) return;
  if (!_suspendedExitButton) _suspendedExitButton = exitButton->IsActiveSelf();
  exitButton->SetActive(visible && *_suspendedExitButton);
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
