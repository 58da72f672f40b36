#include "game/vehicles/features/observers/player_vehicle_audio_observer.h"

#include <cmath>

#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "game/player/player_handler.h"
#include "game/player/player_manager_data.h"
#include "game/state/modes/player_machine.h"
#include "game/vehicles/physics/camera/vehicle_camera.h"

namespace vehicles {

using Self = PlayerVehicleAudioObserver;

PlayerVehicleAudioObserver::PlayerVehicleAudioObserver(const player::PlayerManagerData& data,
                                                       state::PlayerMachine& playerMachine,
                                                       player::PlayerHandler& playerHandler,
                                                       VehicleCamera& vehicleCamera)
    : _data(data),
      _playerMachine(playerMachine),
      _playerHandler(playerHandler),
      _vehicleCamera(vehicleCamera) {}

void PlayerVehicleAudioObserver::AddListeners() {
  _listening.Add(_vehicleCamera->OnCameraSwitchEvent, this, &Self::OnCameraSwitch);
  _listening.Add(_playerMachine.ExplorationState.OnDrivingEvent, this, &Self::OnDriving);
  _listening.Add(_playerMachine.ExplorationState.OnWalkingEvent, this, &Self::OnWalking);
}

void PlayerVehicleAudioObserver::RemoveListeners() { _listening.Clear(); }

void PlayerVehicleAudioObserver::OnDriving() {
  _vehicle = _playerHandler.GetCurrentVehicle();
  Route(_data.playerVehicleAudioChannel);
}

void PlayerVehicleAudioObserver::OnWalking() {
  Route(_data.generalVehicleAudioChannel);
  _vehicle.Clear();
}

// Also those that are off now: they may come on while he drives, and must not stay his after he has left.
void PlayerVehicleAudioObserver::Route(const engine::MixerGroup* group) {
  if (!_vehicle) return;
  for (auto* source : _vehicle->GetVehicleGo()->GetBelow<engine::AudioSource>(true)) source->group = group;
}

void PlayerVehicleAudioObserver::OnCameraSwitch(int view) {
  if (!_data.playerVehicleAudioChannel) return;
  bool isOutdoors = view == VehicleCamera::OutdoorCameraIndex || _playerHandler.IsOnBoat();
  float decibels = isOutdoors ? _data.vehicleOutdoorVolume : _data.vehicleIndoorVolume;
  engine::TheAudio().SetVolume(*_data.playerVehicleAudioChannel, std::pow(10.0f, decibels / 20));
}

}  // namespace vehicles
