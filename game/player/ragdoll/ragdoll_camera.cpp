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

RagdollCamera::RagdollCamera(engine::Node& target) {
  follow = lookAt = target;
  followOffset = {0, RagdollCameraMinimumHeight, -kDistance};
  damping = {};
  yawDamping = RagdollCameraYawDamping;
  screenY = RagdollCameraScreenY;
  _lagLimiter.Configure(*this, MaxCameraFollowLag);
}

void RagdollCamera::StartTracking(Vec3 centre, Vec3 force) {
  Vec3 way =
      force.Flat().Length() >= CameraDirectionSpeedThreshold ? force.Flat() : GetNode().Forward().Flat();
  _direction = way.SqrLength() < 0.001f ? Vec3::Forward() : way.Normalized();
  _targetPositionVelocity = {};
  _currentYaw = YawOf(_direction);
  _yawVelocity = 0;
  _directionLocked = false;
  _centre = centre;
  _sideVelocity = _distance = 0;
  follow->SetPose(centre, Quat::Yaw(_currentYaw));
  Snap();
}

void RagdollCamera::Track(Vec3 centre, Vec3 velocity, bool isSettling) {
  float delta = engine::TheClock().DeltaTime();
  if (delta <= 0) return;
  _centre = centre;
  _directionLocked |= isSettling;
  if (!_directionLocked && velocity.Flat().Length() >= CameraDirectionSpeedThreshold) {
    _direction = velocity.Flat().Normalized();
  }
  Vec3 position = engine::SmoothDamp(follow->Position(), centre, _targetPositionVelocity,
                                     RagdollCameraTargetPositionDamping, delta);
  _currentYaw = engine::SmoothDampAngle(_currentYaw, YawOf(_direction), _yawVelocity,
                                        RagdollCameraTargetYawSmoothTime, delta);
  follow->SetPose(centre + Vec3::ClampLength(position - centre, RagdollCameraTargetMaxLag),
                  Quat::Yaw(_currentYaw));
}

float RagdollCamera::Room(Vec3 from, Vec3 way) const {
  const auto walls = engine::LayerMask(core::TagsLayers::GetGroundLayers());
  const float most = way.Length();
  engine::Hit wall, edge;
  const float free =
      engine::ThePhysics().Raycast(from, way, most, walls, &wall) ? wall.distance - kWallGap : most;
  const bool isNarrow = engine::ThePhysics().SphereCast(from, kWallGap, way, most, walls, &edge);
  return std::max(isNarrow ? std::min(free, edge.distance) : free, 0.0f);
}

// Whoever bounces off a wall would have it between him and the camera, which then stays where it has room.
float RagdollCamera::FindSide(Vec3 from, Vec3 way) const {
  constexpr float kEnough = 4;  // m
  constexpr float kStep = 45, kWayHome = 0.3f,
                  kNarrow = 180;  // degrees; costs of one of them, and of a metre less
  const float behind = YawOf(way);
  float best = _side, least = INFINITY;
  for (float off = 0; off < 360; off += kStep) {
    const float side = behind + off;
    const float missing = std::max(kEnough - Room(from, Quat::Yaw(off) * way), 0.0f);
    const float cost = std::fabs(engine::DeltaAngle(_side, side)) +
                       kWayHome * std::fabs(engine::DeltaAngle(behind, side)) + kNarrow * missing;
    if (cost < least) least = cost, best = side;
  }
  return best;
}

void RagdollCamera::AfterFollow(Vec3& position, float seconds) {
  constexpr float kTurnTime = 0.25f, kNearerTime = 0.06f, kAwayTime = 0.35f;  // s
  const Vec3 from = _centre + Vec3::Up() * kWallGap, way = _lagLimiter.Limit(position) - from;
  const float side = FindSide(from, way);
  _side =
      _distance > 0 ? engine::SmoothDampAngle(_side, side, _sideVelocity, kTurnTime, seconds) : YawOf(way);
  const Vec3 turned = Quat::Yaw(_side - YawOf(way)) * way;
  const float room = Room(from, turned);
  const float time = room < _distance ? kNearerTime : kAwayTime;
  _distance = _distance > 0 ? engine::Lerp(_distance, room, 1 - std::exp(-seconds / time)) : room;
  position = from + turned.Normalized() * _distance;
  subject = _centre, subjectRadius = kBody;
}

}  // namespace player
