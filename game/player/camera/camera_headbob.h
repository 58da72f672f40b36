#pragma once
// Chooses how the head moves: by what the body does.

#include "engine/scene/component.h"
#include "game/player/movement/player_controller.h"

namespace player {

class HeadbobAnimator;

class CameraHeadbob : public engine::Component {
 public:
  void PlayJumpHeadbob();
  void PlayLandingHeadbob();

  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kRigState + 2; }

 private:
  engine::Routine ClearAfter(float seconds, bool* flag);

  engine::Ref<PlayerController> _playerController;
  HeadbobAnimator* _headbobAnimator = nullptr;
  bool _playJumpHeadbob = false, _playLandingHeadbob = false;
  engine::RoutineHandle _jumpTimer, _landTimer;
};

}  // namespace player
