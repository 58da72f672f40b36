#include "game/player/model/player_skin_vehicle_listener.h"

#include "game/player/model/player_skin.h"
#include "game/skins/characters/skin_dresser.h"
#include "game/state/modes/player_machine.h"
#include "game/vehicles/physics/camera/vehicle_camera.h"

namespace player {

using Self = PlayerSkinVehicleListener;

PlayerSkinVehicleListener::PlayerSkinVehicleListener(PlayerSkin& playerSkin,
                                                     state::PlayerMachine& playerMachine,
                                                     vehicles::VehicleCamera& vehicleCamera)
    : _playerSkin(playerSkin), _playerMachine(playerMachine), _vehicleCamera(vehicleCamera) {}

void PlayerSkinVehicleListener::AddListeners() {
  _vehicleCamera->OnCameraSwitchEvent.Add(this, &Self::OnCameraSwitch);
  _playerMachine.ExplorationState.OnWalkingEvent.Add(this, &Self::ShowHeadSkinAccessories);
}

void PlayerSkinVehicleListener::RemoveListeners() {
  if (_vehicleCamera) _vehicleCamera->OnCameraSwitchEvent.Remove(this, &Self::OnCameraSwitch);
  _playerMachine.ExplorationState.OnWalkingEvent.Remove(this, &Self::ShowHeadSkinAccessories);
}

void PlayerSkinVehicleListener::OnCameraSwitch(int view) {
  SetHidden(view == vehicles::VehicleCamera::IndoorCameraIndex);
}

void PlayerSkinVehicleListener::SetHidden(bool hidden) {
  skins::SkinDresser* dresser = _playerSkin.Dresser();
  if (engine::MeshRenderer* things = dresser ? dresser->HeadThingsRenderer() : nullptr) {
    things->shadowOnly = hidden;
  }
}

}  // namespace player
