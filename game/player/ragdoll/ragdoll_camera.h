#pragma once

#include "engine/render/cameras/follow_camera.h"
#include "game/player/camera/clear_orbit.h"
#include "game/player/ragdoll/follow_camera_lag_limiter.h"

namespace player {

// Flies behind a tumbling body, along the way it goes. It stays out of walls, and stops turning once the body
// comes to rest.
class RagdollCamera : public engine::FollowCamera {
 public:
  static constexpr float CameraDirectionSpeedThreshold = 0.5f;  // m/s: slower, it keeps its heading
  static constexpr float RagdollCameraMinimumHeight = 3;        // m
  static constexpr float RagdollCameraScreenY = 0.62f;
  static constexpr float RagdollCameraTargetPositionDamping = 0.1f;  // s
  static constexpr float RagdollCameraTargetMaxLag = 0.75f;          // m
  static constexpr float RagdollCameraTargetYawSmoothTime = 0.2f;    // s
  static constexpr float RagdollCameraYawDamping = 0.12f;            // s
  static constexpr float MaxCameraFollowLag = 5;                     // m

  // `target` is a node of its own, which it moves: a calm stand-in for the body.
  explicit RagdollCamera(engine::Node& target);

  void StartTracking(engine::Vec3 centre, engine::Vec3 force);
  void Track(engine::Vec3 centre, engine::Vec3 velocity, bool isSettling);  // once a frame

 protected:
  void AfterFollow(engine::Vec3& position, float seconds) override;

 private:
  FollowCameraLagLimiter _lagLimiter;
  engine::Vec3 _direction = engine::Vec3::Forward();  // level
  engine::Vec3 _targetPositionVelocity;
  float _currentYaw = 0, _yawVelocity = 0;
  bool _directionLocked = false;
  engine::Vec3 _centre;  // of the body
  ClearOrbit _orbit;
};

}  // namespace player
