#pragma once
// Turns round a podium's vehicle, as far off as it takes to see all of it above the screen's panel, and never through a
// wall.

#include <vector>

#include "engine/math/vec.h"
#include "engine/render/cameras/virtual_camera.h"

namespace engine {
class Camera;
class Node;
}  // namespace engine

namespace machines {

class DreamMachinePodiumView;

class DreamMachineInspectionCamera : public engine::VirtualCamera {
 public:
  static constexpr float OrbitSensitivity = 3, SwipeSmoothTime = 0.01f, SwipeMaxSpeed = 500,
                         RotationSmoothTime = 0.05f, RotationMaxSpeed = 5;
  static constexpr float MinimumPitch = 28, MaximumPitch = 70;              // degrees
  static constexpr float CollisionRadius = 0.25f, MinObstacleWidth = 1.5f;  // metres

  static DreamMachineInspectionCamera& Make(engine::Camera& output, DreamMachinePodiumView& podium,
                                            engine::Node* player);

  // What to look at, and all that must be in view.
  void SetBounds(const engine::Bounds& bounds, std::vector<engine::Bounds> parts);
  const engine::Bounds& Bounds() const { return _bounds; }
  void Orbit(engine::Vec2 delta) { _swipe = delta * OrbitSensitivity; }
  // Each frame: the share of the screen's height that a panel covers from below.
  void Tick(float panelFraction);

 private:
  bool TryPose(float yaw, float pitch);
  engine::Vec3 Frame(const engine::Quat& rotation);
  float MeasureDistance(const engine::Quat& rotation) const;
  bool IsClear(engine::Vec3 position) const;

  engine::Ref<engine::Camera> _output;
  engine::Ref<DreamMachinePodiumView> _podium;
  engine::Ref<engine::Node> _player;
  engine::Bounds _bounds;
  std::vector<engine::Bounds> _parts;
  engine::Vec2 _orbit;  // yaw and pitch in degrees
  engine::Vec2 _swipe, _swipeVelocity, _rotation, _rotationVelocity;
  float _aspect = 0, _panelFraction = 0, _distance = 0;
  bool _hasPose = false, _isDirty = true;
};

}  // namespace machines
