#pragma once

#include "game/player/movement/player_controller.h"

namespace player {

// The fall, faster and faster. It has no greatest speed.
class Gravity : public engine::Component {
 public:
  float gravityForce = -20;  // m/s², below 0: down
  bool mechanicEnabled = true;

  void ResetGravity() { _gravityVector = {}; }
  void OnLandResetGravity();

  void OnCreated() override;
  void OnStarted() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kRigMechanics; }

 private:
  PlayerController* _playerController = nullptr;
  engine::Vec3 _gravityVector;
  int _mechanicVectorIndex = 0;
};

}  // namespace player
