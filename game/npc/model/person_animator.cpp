#include "game/npc/model/person_animator.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/render/camera.h"
#include "engine/scene/node.h"

namespace npc {

using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kBlendTime = 0.22f;                       // s, from one loop to the next
constexpr float kFastest = 14;                            // m/s; whoever is faster was put somewhere else
constexpr float kStillSeen = 70;                          // m: beyond it a body moves in every fourth frame
constexpr float kGestureTime[] = {0, 2.2f, 0.65f, 0.6f};  // s

}  // namespace

void PersonAnimator::Play(Gesture gesture) { _gesture = gesture, _gestureTime = 0; }

void PersonAnimator::OnStarted() {
  _skeleton = GetNode().GetFirstBelow<Skeleton>(true);
  _lastPosition = GetNode().Position();
  _time = std::fmod(std::fabs(_lastPosition.x * 3.7f + _lastPosition.z * 5.3f),
                    20.0f);  // nobody breathes in step
}

void PersonAnimator::Measure(float delta) {
  Vec3 position = GetNode().Position(), moved = GetNode().Rotation().Inverse() * (position - _lastPosition);
  _lastPosition = position;
  float x = moved.x / delta, z = moved.z / delta;
  if (x * x + z * z > kFastest * kFastest) x = z = 0;
  float follow = std::min(1.0f, delta * 9);
  VelocityX += (x - VelocityX) * follow, VelocityZ += (z - VelocityZ) * follow;
}

BodyPose PersonAnimator::Now(float delta) {
  float speed = std::sqrt(VelocityX * VelocityX + VelocityZ * VelocityZ);
  switch (Loop(LoopIndex)) {
    case Loop::Driving:
      return Driving(_time);
    case Loop::Falling:
      return Falling(_time);
    case Loop::Sitting:
      return Sitting(_time);
    case Loop::Showcase:
      return Showing(_time);
    case Loop::Swimming:
      return Swimming(_time, speed);
    case Loop::Jumping:
      return Jumping(_time);
    case Loop::Cowering:
      return Cowering(_time);
    case Loop::Lying:
      return Lying(_time);
    default:
      break;
  }
  constexpr float slowest = 0.12f;
  // The legs turn to where he goes; whoever goes more back than forth walks backwards.
  bool back = VelocityZ < -0.3f * std::fabs(VelocityX);
  float heading = speed < slowest
                      ? 0
                      : std::atan2(back ? -VelocityX : VelocityX, std::fabs(VelocityZ)) * engine::kRadToDeg;
  _heading += (engine::Clamp(heading, -60.0f, 60.0f) - _heading) * std::min(1.0f, delta * 8);
  _step += delta * speed / StrideOf(speed) * (back ? -1.0f : 1.0f);
  _step -= std::floor(_step);
  BodyPose pose =
      BodyPose::Blend(Standing(_time), Walking(_step, speed), engine::Clamp01((speed - slowest) / 0.5f));
  pose[Bone::Hips].y += _heading;
  pose[Bone::Spine].y -= _heading * 0.6f;
  pose[Bone::Chest].y -= _heading * 0.4f;
  return pose;
}

void PersonAnimator::Show(BodyPose& pose) {
  for (int i = 0; i < kBones; ++i) {
    _skeleton->Get(Bone(i)).SetLocalRotation(Quat::FromEuler(pose.angles[size_t(i)]));
  }
  _skeleton->Get(Bone::Hips).SetLocalPosition(RestPosition(Bone::Hips) + pose.hips);
}

void PersonAnimator::OnAnimate() {
  float delta = engine::TheClock().DeltaTime() * speedFactor;
  if (!_skeleton || delta <= 0) return;
  if (measuresSpeed) Measure(delta);
  _time += delta;
  if (_gesture != Gesture::None) {
    _gestureTime += delta;
    if (_gestureTime > kGestureTime[size_t(_gesture)]) _gesture = Gesture::None;
  }
  if (LoopIndex != _loop) {
    _before = _shown, _blend = 0, _loop = LoopIndex;
    if (Loop(LoopIndex) == Loop::Jumping) _time = 0;
  }
  _blend = std::min(1.0f, _blend + delta / kBlendTime);
  BodyPose pose = Now(delta);
  if (_blend < 1) pose = BodyPose::Blend(_before, pose, _blend * _blend * (3 - 2 * _blend));
  _shown = pose;

  const engine::Camera* camera = engine::Camera::Main();
  bool isFar =
      camera && (camera->GetNode().Position() - GetNode().Position()).SqrLength() > kStillSeen * kStillSeen;
  if (isFar && (engine::TheClock().FrameCount() + int(reinterpret_cast<uintptr_t>(this) >> 6)) % 4) return;
  if (aims) Aim(pose);
  float t = _gesture == Gesture::None ? 0 : _gestureTime / kGestureTime[size_t(_gesture)];
  if (_gesture == Gesture::Wave) Wave(pose, t);
  if (_gesture == Gesture::Punch) Punch(pose, t);
  if (_gesture == Gesture::Flinch) Flinch(pose, t);
  Show(pose);
}

}  // namespace npc
