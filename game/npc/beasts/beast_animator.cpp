#include "game/npc/beasts/beast_animator.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/npc/beasts/beast_mesh.h"

namespace npc {

using engine::Node;
using engine::Vec3;
using B = BeastBone;

namespace {

const Gait& WalkOf(const BeastShape& s) { return s.WalksOnFour() ? kWalk : kStrut; }
const Gait& RunOf(BeastKind kind, const BeastShape& s) {
  if (kind == BeastKind::Rabbit) return kHop;
  if (kind == BeastKind::Dino) return kBound;
  return s.WalksOnFour() ? kRun : kDash;
}

}  // namespace

void BeastAnimator::SetMood(Mood mood) {
  if (mood == _mood) return;
  for (auto& [of, face] : _faces) face->SetEnabled(of == mood);
  _mood = mood;
  if (mood == Mood::Calm || _faces.contains(mood)) return;
  _faces[mood] = &Node::Create("Face", &_body.Bone(B::Head))
                      .AddComponent<engine::MeshRenderer>(
                          engine::Model::Make(MakeBeastFace(_look, mood), {.simplify = false}));
}

// Speeds count in leg lengths: what is a run for a pup is a stroll for a dragon.
void BeastAnimator::Stride(float delta) {
  constexpr float kSlowest = 0.2f, kGoes = 0.8f;         // leg lengths a second
  constexpr float kRunsFrom = 4.6f, kRunsDownTo = 3.4f;  // the same
  constexpr float kCrossFade = 0.15f, kQuickest = 4.2f;  // s, cycles a second
  constexpr float kTurnShare = 0.4f;                     // of its length goes round when it turns on the spot
  const float leg = LegOf(*_body.shape) * _body.bones[0]->Parent()->Scale().y;
  const float yaw = engine::YawOf(GetNode().Forward());
  const float turned = engine::DeltaAngle(_lastYaw.value_or(yaw), yaw) / delta;
  _lastYaw = yaw;
  const float turning = std::fabs(turned) * engine::kDegToRad * kTurnShare;
  const float way = Speed() / leg, speed = std::max(way, std::min(turning, 2.0f));
  _goes += (engine::Clamp01((speed - kSlowest) / kGoes) - _goes) * std::min(1.0f, delta * 10);
  const float run = way > (_runs > 0.5f ? kRunsDownTo : kRunsFrom) ? 1.0f : 0.0f;
  _runs += engine::Clamp(run - _runs, -delta / kCrossFade, delta / kCrossFade);
  const float stride =
      engine::Lerp(WalkOf(*_body.shape).stride, RunOf(_look.kind, *_body.shape).stride, _runs);
  const float before = _cycle;
  _cycle += std::min(speed / stride, kQuickest) * delta * (parameters.VelocityZ < -0.3f * leg ? -1.0f : 1.0f);
  if (std::floor(before * 2) != std::floor(_cycle * 2) && flight < 0.5f && !IsInFallPose())
    OnMark(parameters.Swimming ? "SwimStroke" : "Footstep", _goes);
  _cycle -= std::floor(_cycle);
  // It looks where it turns to.
  const float look = engine::Clamp(turned * 0.12f, -24.0f, 24.0f);
  _lean.y += (look - _lean.y) * std::min(1.0f, delta * 6);
}

BeastPose BeastAnimator::Going() const {
  const BeastShape& s = *_body.shape;
  BeastPose pose = Stand(s, _time);
  if (_goes > 0.01f) {
    BeastPose gait = Go(s, WalkOf(s), _cycle);
    if (_runs > 0)
      gait = BeastPose::Blend(gait, Go(s, RunOf(_look.kind, s), _cycle), engine::SmoothStep(_runs));
    pose = BeastPose::Blend(pose, gait, _goes);
  }
  pose[B::Neck].y += _lean.y * 0.5f, pose[B::Head].y += _lean.y * 0.5f;
  return pose;
}

BeastPose BeastAnimator::Airborne() const {
  BeastPose pose = Fly(*_body.shape, _beat, climb);
  pose[B::Head].y += _lean.y;
  return pose;
}

void BeastAnimator::OnAnimate() {
  const float delta = engine::TheClock().DeltaTime();
  if (delta <= 0) return;
  if (measuresSpeed) MeasureSpeed(delta);
  if (Player().speed <= 0) return;
  if (_time == 0) _time = engine::Repeat(float(ObjectId() % 997) * 0.618f, 20);  // nobody breathes in step
  _time += delta;
  Stride(delta);
  const float beats = 1.1f + std::max(climb, 0.0f) * 0.03f;
  if (flight > 0.5f && std::floor(_beat) != std::floor(_beat + beats * delta)) OnMark("Flap", flight);
  _beat += beats * delta;
  if (!IsPosing()) return;
  const engine::Motion* motion = Player().Layer(kBody).now.motion;
  SetMood(IsInFallPose() ? Mood::Shut : motion && motion->name == "Emote2" ? Mood::Happy : Mood::Calm);

  BeastPose pose = flight < 1 ? Going() : Airborne();
  if (flight > 0 && flight < 1) pose = BeastPose::Blend(pose, Airborne(), engine::SmoothStep(flight));
  for (int index : {kBody, kAction}) {
    const engine::MotionLayer& layer = Player().Layer(index);
    const float goes = index == kAction ? std::max(_goes, flight) : 0;
    BeastPose now = pose;
    Lay(layer.now, *_body.shape, goes, now);
    if (layer.blend < 1) {
      Lay(layer.before, *_body.shape, goes, pose);
      now = BeastPose::Blend(pose, now, engine::SmoothStep(layer.blend));
    }
    pose = now;
  }
  if (breath > 0) {
    pose[B::Neck].x += 10 * breath, pose[B::Head].x -= 6 * breath;
    pose[B::Jaw].x = engine::Lerp(pose[B::Jaw].x, 44, breath);
  }
  _body.Show(pose);
}

}  // namespace npc
