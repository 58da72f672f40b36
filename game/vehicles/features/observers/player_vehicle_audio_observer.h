#pragma once

#include "engine/base/object.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace engine {
class MixerGroup;
}
namespace player {
class PlayerHandler;
class PlayerManagerData;
}  // namespace player

namespace vehicles {

class IEnterableVehicle;
class VehicleCamera;

// Gives the sounds of the player's vehicle a group of their own, and muffles it while he looks from inside.
class PlayerVehicleAudioObserver : public engine::Tracked {
 public:
  PlayerVehicleAudioObserver(const player::PlayerManagerData& data, state::PlayerMachine& playerMachine,
                             player::PlayerHandler& playerHandler, VehicleCamera& vehicleCamera);
  void AddListeners();
  void RemoveListeners();

 private:
  void OnDriving();
  void OnWalking();
  void OnCameraSwitch(int view);
  void Route(const engine::MixerGroup* group);

  const player::PlayerManagerData& _data;
  state::PlayerMachine& _playerMachine;
  player::PlayerHandler& _playerHandler;
  engine::Ref<VehicleCamera> _vehicleCamera;
  engine::Ref<IEnterableVehicle> _vehicle;
  core::Subscriptions _listening;
};

}  // namespace vehicles
