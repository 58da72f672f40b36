#pragma once

#include "game/player/movement/player_controller.h"

namespace player {

// Down slopes that are too steep to stand on.
class SlopeSliding : public engine::Component {
 public:
  bool mechanicEnabled = true;
  void EnableMovementMechanic(bool enabled) { mechanicEnabled = enabled; }

  void OnCreated() override;
  void OnStarted() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kRigMechanics; }

 private:
  PlayerController* _playerController = nullptr;
  engine::Vec3 _slopeMoveVector;
  int _mechanicVectorIndex = 0;
};

}  // namespace player
