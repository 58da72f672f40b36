#pragma once
// The two arms that paddle before the swimmer's eyes. Its node is switched on while he swims.

#include "engine/scene/node.h"

namespace player {

class PlayerSkin;
class PlayerSwimming;

class PlayerSwimArms : public engine::Component {
 public:
  // Below the node that he sees through.
  static PlayerSwimArms& Build(engine::Node& eyes);

  engine::Ref<engine::Node> leftArm, rightArm;
  float strokeSpeed = 4, idleBobSpeed = 1.5f;   // rad/s
  float strokeAngle = 15, idleBobAngle = 2.5f;  // degrees
  float blendTime = 0.12f;                      // seconds between the two

  void Init(PlayerSwimming& playerSwimming, PlayerSkin& playerSkin);
  void ApplySkin();
  void Show() { GetNode().SetActive(true); }
  void Hide() { GetNode().SetActive(false); }

  void OnUpdate() override;

 private:
  engine::Ref<PlayerSwimming> _playerSwimming;
  engine::Ref<PlayerSkin> _playerSkin;
  engine::Quat _leftRest, _rightRest;
  float _phase = 0, _stroke = 0, _strokeVelocity = 0;
};

}  // namespace player
