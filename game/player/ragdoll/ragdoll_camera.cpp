#include "game/player/ragdoll/ragdoll_camera.h"

#include "engine/anim/smooth.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/physics/physics.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"

namespace player {

using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kDistance = 5;  // m behind the body
constexpr float kWallGap = 0.3f, kBody = 0.6f;

}  // namespace

// Whoever bounces off a wall would have it between him and the camera, which then stays where it has room.
RagdollCamera::RagdollCamera(engine::Node& target)
    : _orbit(engine::LayerMask(core::TagsLayers::GetGroundLayers()), kWallGap, 4) {
  follow = lookAt = target;
  followOffset = {0, RagdollCameraMinimumHeight, -kDistance};
  damping = {};
  yawDamping = RagdollCameraYawDamping;
  screenY = RagdollCameraScreenY;
  _lagLimiter.Configure(*this, MaxCameraFollowLag);
}

void RagdollCamera::StartTracking(Vec3 centre, Vec3 force) {
  // Without enough level force the camera's own heading is taken. If that points straight up or
  // down, nothing level is left to normalise, and the world's forward stands in.
  Vec3 way =
      force.Flat().Length() >= CameraDirectionSpeedThreshold ? force.Flat() : GetNode().Forward().Flat();
  _direction = way.SqrLength() < 0.001f ? Vec3::Forward() : way.Normalized();
  _targetPositionVelocity = {};
  _currentYaw = YawOf(_direction);
  _yawVelocity = 0;
  _directionLocked = false;
  _centre = centre;
  _orbit.Reset();
  follow->SetPose(centre, Quat::Yaw(_currentYaw));
  Snap();
}

void RagdollCamera::Track(Vec3 centre, Vec3 velocity, bool isSettling) {
  float delta = engine::TheClock().DeltaTime();
  if (delta <= 0) return;
  _centre = centre;
  // The lock holds until the next StartTracking, even if isSettling turns false again.
  _directionLocked |= isSettling;
  if (!_directionLocked && velocity.Flat().Length() >= CameraDirectionSpeedThreshold) {
    _direction = velocity.Flat().Normalized();
  }
  Vec3 position = engine::SmoothDamp(follow->Position(), centre, _targetPositionVelocity,
                                     RagdollCameraTargetPositionDamping, delta);
  _currentYaw = engine::SmoothDampAngle(_currentYaw, YawOf(_direction), _yawVelocity,
                                        RagdollCameraTargetYawSmoothTime, delta);
  // Smoothing alone would let the node drop far behind a fast body: trailing by 2 m, it is set
  // 0.75 m from the centre instead.
  follow->SetPose(centre + Vec3::ClampLength(position - centre, RagdollCameraTargetMaxLag),
                  Quat::Yaw(_currentYaw));
}

void RagdollCamera::AfterFollow(Vec3& position, float seconds) {
  const Vec3 from = _centre + Vec3::Up() * kWallGap;
  // The orbit comes last, so that the lag limiter can't shift the camera again after the walls
  // have been considered.
  position = _orbit.Place(from, _lagLimiter.Limit(position) - from, seconds);
  subject = _centre, subjectRadius = kBody;
}

}  // namespace player
