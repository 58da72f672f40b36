#pragma once
// What is heard of the robot, and the dust that it raises.

namespace engine {
class Archive;
class Feedback;
}  // namespace engine

namespace vehicles::warrobot {

class RobotAnimator;
class WarRobotController;

struct RobotEffectSettings {
  using Effect = const engine::Feedback*;
  Effect start = nullptr, stop = nullptr;  // of its engine; the first is ended by the second
  Effect servo = nullptr;                  // while its tower turns
  Effect step = nullptr, jump = nullptr, landing = nullptr;
  float leastFall = 0.5f;  // m after which it lands with a thud
  void Fields(engine::Archive& a);
};

void AddEffects(const RobotEffectSettings& settings, WarRobotController& robot, RobotAnimator& animator);

}  // namespace vehicles::warrobot
