#pragma once

#include "engine/scene/component.h"

namespace engine {
class MotionPlayer;
}
namespace player {
class PlayerController;
}

namespace weapons {

// Lets what the player holds bob when he jumps and lands. Stands beside the MotionPlayer that does it.
class FirstPersonItemHeadbob : public engine::Component {
 public:
  explicit FirstPersonItemHeadbob(player::PlayerController& playerController);

  bool aiming = false;                 // holds it still
  bool playMovementAnimations = true;  // off while a weapon moves by itself

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  void OnJump();
  void OnLand();
  bool IsMovingOnGround() const;

  engine::Ref<player::PlayerController> _playerController;
  engine::MotionPlayer* _anim = nullptr;
  float _jumpLeft = 0, _landLeft = 0;  // seconds of each bob
};

}  // namespace weapons
