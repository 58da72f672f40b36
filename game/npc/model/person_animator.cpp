#include "game/npc/model/person_animator.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/node.h"
#include "game/npc/model/body_motions.h"

namespace npc {

using engine::Vec3;

namespace {

constexpr float kBlendTime = 0.22f;  // s, from one loop to the next
constexpr float kSlowest = 0.12f;    // m/s; whoever is slower stands
constexpr float kStillSeen = 70;     // m: beyond it a body moves in every fourth frame
constexpr float kCrawlSpeed = 1.1f;  // m/s at which a swimmer lies flat

float GaitWeight(float speed) { return engine::Clamp01((speed - kSlowest) / 0.5f); }

// Whoever steers a swimmer by the parameters holds him at his depth himself.
BodyPose Afloat(float time, float blend) {
  BodyPose pose = Swimming(time, blend * kCrawlSpeed);
  pose.hips = {};
  return pose;
}

}  // namespace

PersonAnimator::PersonAnimator(engine::MotionPlayer& player)
    : NpcAnimator(player), _motions(dynamic_cast<const BodyMotions*>(player.Set())) {}

void PersonAnimator::Play(Gesture gesture) {
  constexpr const char* kMotions[] = {"", "Emote2", "Attack1", "Hit1"};
  if (gesture == Gesture::None) return Player().Stop(kAction, kBlendTime);
  PlayAction(Find(kMotions[size_t(gesture)]));
}

void PersonAnimator::OnStarted() {
  _skeleton = GetNode().GetFirstBelow<Skeleton>(true);
  const Vec3 position = GetNode().Position();
  // Nobody breathes or walks in step with another.
  _time = std::fmod(std::fabs(position.x * 3.7f + position.z * 5.3f), 20.0f);
  _step = engine::Repeat(_time, 1);
}

void PersonAnimator::Stride(float delta) {
  float speed = Speed();
  // The legs turn to where he goes; whoever goes more back than forth walks backwards.
  bool back = VelocityZ < -0.3f * std::fabs(VelocityX);
  float heading = speed < kSlowest
                      ? 0
                      : std::atan2(back ? -VelocityX : VelocityX, std::fabs(VelocityZ)) * engine::kRadToDeg;
  _heading += (engine::Clamp(heading, -60.0f, 60.0f) - _heading) * std::min(1.0f, delta * 8);
  bool wasLeft = _step < 0.5f;
  _step += delta * speed / StrideOf(speed) * (back ? -1.0f : 1.0f);
  _step -= std::floor(_step);
  if (wasLeft != (_step < 0.5f) && !IsInFallPose())
    OnMark("Footstep", GaitWeight(speed) * (1 - overlay.weight));
}

BodyPose PersonAnimator::Gait() const {
  float speed = Speed(), weight = GaitWeight(speed);
  BodyPose pose = weight <= 0   ? Standing(_time)
                  : weight >= 1 ? Walking(_step, speed)
                                : BodyPose::Blend(Standing(_time), Walking(_step, speed), weight);
  pose[Bone::Hips].y += _heading;
  pose[Bone::Spine].y -= _heading * 0.6f;
  pose[Bone::Chest].y -= _heading * 0.4f;
  return pose;
}

BodyPose PersonAnimator::OfLoop() const {
  switch (_loop) {
    case Loop::Driving:
      return Driving(_time);
    case Loop::Falling:
      return Falling(_time);
    case Loop::Sitting:
      return Sitting(_time);
    case Loop::Showcase:
      return Showing(_time);
    case Loop::Swimming:
      return parameters.Swimming ? Afloat(_time, parameters.SwimBlend) : Swimming(_time, Speed());
    case Loop::Jumping:
      return Jumping(_time);
    case Loop::Cowering:
      return Cowering(_time);
    case Loop::HandsUp:
      return HandsUp(_time);
    case Loop::Lying:
      return Lying(_time);
    default:
      return Gait();
  }
}

void PersonAnimator::Lay(const engine::PlayingMotion& from, const engine::PlayingMotion& to, float blend,
                         BodyPose& pose) const {
  if (!_motions) return;
  if (blend >= 1) return _motions->Apply(to, pose);
  BodyPose before = pose;
  _motions->Apply(from, before);
  _motions->Apply(to, pose);
  pose = BodyPose::Blend(before, pose, blend);
}

void PersonAnimator::OnAnimate() {
  float delta = engine::TheClock().DeltaTime() * speedFactor;
  if (!_skeleton || delta <= 0) return;
  if (measuresSpeed) MeasureSpeed(delta);
  if (Player().speed <= 0) return;
  _time += delta;
  if (CurrentLoop() != _loop) {
    _before = _shown, _blend = 0, _loop = CurrentLoop();
    if (_loop == Loop::Jumping) _time = 0;
  }
  _blend = std::min(1.0f, _blend + delta / kBlendTime);
  if (_loop == Loop::Idle) Stride(delta);

  const engine::Camera* camera = engine::Camera::Main();
  bool isFar =
      camera && (camera->GetNode().Position() - GetNode().Position()).SqrLength() > kStillSeen * kStillSeen;
  if (!IsPosing() || (isFar && (engine::TheClock().FrameCount() + ObjectId()) % 4)) return;

  BodyPose pose = OfLoop();
  if (_blend < 1) pose = BodyPose::Blend(_before, pose, engine::SmoothStep(_blend));
  _shown = pose;
  if (aims) Aim(pose);
  for (int index : {kBody, kAction}) {
    const engine::MotionLayer& layer = Player().Layer(index);
    Lay(layer.before, layer.now, engine::SmoothStep(layer.blend), pose);
  }
  if (overlay.weight > 0) {
    BodyPose top = pose;
    Lay(overlay.first, overlay.second, overlay.mix, top);
    pose = BodyPose::Blend(pose, top, overlay.weight);
  }
  pose.MoveBones(*_skeleton);
}

}  // namespace npc
