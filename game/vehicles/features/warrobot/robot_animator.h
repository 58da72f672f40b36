#pragma once
// Gives the robot its jointed legs, chooses their motion, and poses them and its trunk. The motions
// (content/vehicles/robot.json) bring only their lengths and marks. While they don't play, it stands at ease.

#include <array>

#include "engine/base/event.h"
#include "engine/scene/node.h"

namespace engine {
class MotionPlayer;
}

namespace vehicles::warrobot {

class WarRobotController;

class RobotAnimator : public engine::Component {
 public:
  // It sits on the node of the legs, which stands on the ground.
  RobotAnimator(const WarRobotController& robot, engine::MotionPlayer& motions, engine::Node& trunk);

  engine::Event<engine::Vec3> onFootstepAnimationEvent;  // where the foot has come down

  void OnCreated() override;
  void OnUpdate() override;
  void OnAnimate() override;

  struct Pose;

 private:
  struct Leg {
    engine::Node *thigh = nullptr, *shin = nullptr, *foot = nullptr;
  };
  void Show(const Pose& pose);
  void PlayFootstepSound(const std::string& mark);

  const WarRobotController& _robot;
  engine::MotionPlayer& _motions;
  engine::Node& _trunk;
  engine::Node* _pelvis = nullptr;
  std::array<Leg, 2> _legs;  // left, right
  bool _isAtEase = false;
};

}  // namespace vehicles::warrobot
