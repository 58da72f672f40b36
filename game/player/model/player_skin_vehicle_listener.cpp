#include "game/player/model/player_skin_vehicle_listener.h"

#include "game/player/model/player_skin.h"
#include "game/scene/characters/face.h"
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
  for (auto* event : WaysOut()) event->Add(this, &Self::ShowHeadSkinAccessories);
}

void PlayerSkinVehicleListener::RemoveListeners() {
  if (_vehicleCamera) _vehicleCamera->OnCameraSwitchEvent.Remove(this, &Self::OnCameraSwitch);
  for (auto* event : WaysOut()) event->Remove(this, &Self::ShowHeadSkinAccessories);
}

// On his feet, through the windscreen, or in the scene of his arrest or death.
std::array<engine::Event<>*, 4> PlayerSkinVehicleListener::WaysOut() const {
  return {&_playerMachine.ExplorationState.OnWalkingEvent, &_playerMachine.RagdollState.OnEnterStateEvent,
          &_playerMachine.PrisonState.OnEnterStateEvent, &_playerMachine.HospitalState.OnEnterStateEvent};
}

void PlayerSkinVehicleListener::OnCameraSwitch(int view) {
  SetHidden(view == vehicles::VehicleCamera::IndoorCameraIndex);
}

void PlayerSkinVehicleListener::SetHidden(bool hidden) {
  skins::SkinDresser* dresser = _playerSkin.Dresser();
  if (engine::MeshRenderer* things = dresser ? dresser->HeadThingsRenderer() : nullptr) {
    things->shadowOnly = hidden;
  }
  if (scene::Face* face = _playerSkin.GetFace()) face->GetNode().SetActive(!hidden);
}

}  // namespace player
