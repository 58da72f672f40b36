#pragma once
// Chooses how the head moves: by what the body does.

#include "engine/scene/component.h"
#include "game/player/movement/player_controller.h"

namespace player {

class HeadbobAnimator;
class PlayerSwimming;

// How the waves rock the view of somebody who floats.
struct SwimIdleSwaySettings {
  float height = 0.04f;             // metres
  float pitch = 0.8f, roll = 1.5f;  // degrees
  float speed = 1.3f;               // radians a second
  float blendTime = 0.5f;           // seconds
};

class CameraHeadbob : public engine::Component {
 public:
  SwimIdleSwaySettings swimIdleSway;

  void PlayJumpHeadbob();
  void PlayLandingHeadbob();

  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  int UpdateOrder() const override { return kRigState + 2; }

 private:
  engine::Routine ClearAfter(float seconds, bool* flag);
  bool IsSwimming() const;

  engine::Ref<PlayerController> _playerController;
  engine::Ref<PlayerSwimming> _playerSwimming;
  HeadbobAnimator* _headbobAnimator = nullptr;
  bool _playJumpHeadbob = false, _playLandingHeadbob = false;
  engine::RoutineHandle _jumpTimer, _landTimer;
  float _swayWeight = 0, _swayVelocity = 0;
};

}  // namespace player
