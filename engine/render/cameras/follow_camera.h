#pragma once
// A virtual camera that goes after one node and keeps an eye on another. Each stage may be left out: without `follow`
// it stands where its node is, without `lookAt` it looks as its node does.

#include "engine/render/cameras/virtual_camera.h"

namespace engine {

class FollowCamera : public VirtualCamera {
 public:
  Ref<Node> follow, lookAt;

  // --- following; dampings are the seconds in which nearly all of a lag is made up ---
  Vec3 followOffset{0, 2, -5};  // metres, turned with the target's heading
  bool turnsWithTarget = true;  // else the offset is the world's
  Vec3 damping{1, 1, 1};        // sideways, up, along the heading
  float yawDamping = 0;

  // --- aiming ---
  Vec3 aimOffset;        // metres from the target, in the world
  float lookAhead = 0;   // seconds of the target's motion
  float aimDamping = 0;  // seconds
  float screenY = 0.5f;  // where the target stands in the picture: 0 at the top, 1 at the bottom

  // The next update jumps to where the stages want it.
  void Snap() { _isSettled = false; }

  void Advance(float seconds) override;
  void OnEnabled() override;

 protected:
  // Between the two stages: may move the camera, out of a wall for instance.
  virtual void AfterFollow(Vec3& /*position*/, float /*seconds*/) {}

 private:
  Vec3 Follow(Vec3 position, float seconds);
  Quat Aim(Vec3 position, const Quat& rotation, float seconds);

  Vec3 _lastTarget, _targetVelocity;
  float _heading = 0;
  bool _isSettled = false;
};

}  // namespace engine
