#pragma once

#include "engine/render/cameras/follow_camera.h"
#include "engine/scene/node.h"

namespace player {

// Keeps a following camera from trailing too far behind the place where it would be without damping.
class FollowCameraLagLimiter {
 public:
  void Configure(engine::FollowCamera& transposer, float maxDistance) {
    _transposer = transposer;
    _maxDistance = maxDistance;
  }

  engine::Vec3 Limit(engine::Vec3 position) const {
    if (!_transposer || !_transposer->follow || _maxDistance <= 0) return position;
    const engine::Node& target = *_transposer->follow;
    float heading = _transposer->turnsWithTarget ? target.Rotation().Euler().y : 0;
    engine::Vec3 desired = target.Position() + engine::Quat::Yaw(heading) * _transposer->followOffset;
    return desired + engine::Vec3::ClampLength(position - desired, _maxDistance);
  }

 private:
  engine::Ref<engine::FollowCamera> _transposer;
  float _maxDistance = 0;  // metres; 0: no limit
};

}  // namespace player
