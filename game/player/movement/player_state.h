#pragma once
// What the walking player's body is doing; the camera, the weapons and the HUD go by it.

#include "game/player/movement/player_controller.h"

namespace player {

class PlayerState : public engine::Component {
 public:
  static constexpr float MinimumSpeed = 0.01f;  // m/s

  bool idle = false, walking = false, running = false;
  bool slopeSliding = false, sliding = false, climbing = false, platforming = false,
       crouching = false;  // by others
  bool inAir = false;

  void OnCreated() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kRigState; }

 private:
  PlayerController* _playerController = nullptr;
};

}  // namespace player
