#pragma once

#include <array>

#include "engine/base/event.h"
#include "game/core/base/forward.h"

namespace vehicles {
class VehicleCamera;
}

namespace player {

class PlayerSkin;

// While the camera looks out of the driver's eyes, his face, hair, hat, mask and glasses are not in the way.
class PlayerSkinVehicleListener : public engine::Tracked {
 public:
  PlayerSkinVehicleListener(PlayerSkin& playerSkin, state::PlayerMachine& playerMachine,
                            vehicles::VehicleCamera& vehicleCamera);
  void AddListeners();
  void RemoveListeners();

  void HideHeadSkinAccessories() { SetHidden(true); }  // they still cast their shadow
  void ShowHeadSkinAccessories() { SetHidden(false); }

 private:
  std::array<engine::Event<>*, 4> WaysOut() const;
  void OnCameraSwitch(int view);
  void SetHidden(bool hidden);

  PlayerSkin& _playerSkin;
  state::PlayerMachine& _playerMachine;
  engine::Ref<vehicles::VehicleCamera> _vehicleCamera;
};

}  // namespace player
