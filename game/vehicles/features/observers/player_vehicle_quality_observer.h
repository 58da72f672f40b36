#pragma once

#include "engine/base/object.h"
#include "game/core/base/forward.h"

namespace player {
class PlayerHandler;
}

namespace vehicles {

class IEnterableVehicle;

// The vehicle that the player drives gets the finest physics there is, until he walks again.
class PlayerVehicleQualityObserver : public engine::Tracked {
 public:
  static constexpr int Iterations = 10;

  PlayerVehicleQualityObserver(state::PlayerMachine& playerMachine, player::PlayerHandler& playerHandler)
      : _playerMachine(playerMachine), _playerHandler(playerHandler) {}
  void AddListeners();
  void RemoveListeners();

 private:
  void OnDriving();
  void OnWalking();

  state::PlayerMachine& _playerMachine;
  player::PlayerHandler& _playerHandler;
  engine::Ref<IEnterableVehicle> _vehicle;
};

}  // namespace vehicles
