#include "engine/render/cameras/follow_camera.h"

#include "engine/scene/node.h"

namespace engine {
namespace {

constexpr float kVelocityDamping = 0.5f;  // seconds; a tumbling body would shake the look-ahead

// The share of a lag that is made up in this time: 99 % of it within the damping.
float Share(float damping, float seconds) {
  return damping <= 0 ? 1 : 1 - std::exp(-4.6f * seconds / damping);
}

}  // namespace

void FollowCamera::OnEnabled() {
  VirtualCamera::OnEnabled();
  Snap();
}

void FollowCamera::Advance(float seconds) {
  if (_isSettled && seconds <= 0) return;
  Vec3 position = GetNode().Position();
  Quat rotation = GetNode().Rotation();
  if (follow) position = Follow(position, seconds);
  AfterFollow(position, seconds);
  if (lookAt) rotation = Aim(position, rotation, seconds);
  GetNode().SetPose(position, rotation);
  _isSettled = true;
}

Vec3 FollowCamera::Follow(Vec3 position, float seconds) {
  float heading = turnsWithTarget ? follow->Rotation().Euler().y : 0;
  _heading = _isSettled ? LerpAngle(_heading, heading, Share(yawDamping, seconds)) : heading;
  Quat turn = Quat::Yaw(_heading);
  Vec3 wanted = follow->Position() + turn * followOffset;
  if (!_isSettled) return wanted;
  Vec3 share(Share(damping.x, seconds), Share(damping.y, seconds), Share(damping.z, seconds));
  return position + turn * (turn.Inverse() * (wanted - position) * share);
}

Quat FollowCamera::Aim(Vec3 position, const Quat& rotation, float seconds) {
  Vec3 target = lookAt->Position();
  _targetVelocity = _isSettled ? Vec3::Lerp(_targetVelocity, (target - _lastTarget) / seconds,
                                            Share(kVelocityDamping, seconds))
                               : Vec3();
  _lastTarget = target;
  Vec3 way = target + aimOffset + _targetVelocity * lookAhead - position;
  if (way.SqrLength() < 1e-6f) return rotation;
  float lift = std::atan((2 * screenY - 1) * std::tan(fieldOfView * kDegToRad / 2)) * kRadToDeg;
  Quat wanted = Quat::LookRotation(way) * Quat::AngleAxis(-lift, Vec3::Right());
  return _isSettled ? Quat::Slerp(rotation, wanted, Share(aimDamping, seconds)) : wanted;
}

}  // namespace engine
