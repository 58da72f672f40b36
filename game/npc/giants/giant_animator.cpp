#include "game/npc/giants/giant_animator.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/scene/node.h"

namespace npc {

namespace {

// At this time it has taken so much of the pose. It goes smoothly from one beat to the next.
struct Beat {
  float time;
  const char* pose;
  float share;
};
struct Kind {
  engine::Motion motion;
  std::vector<Beat> beats;
};

// "Special" is the city's giants', "Summon" the islands' bosses'. Whoever lacks a pose leaves it out.
const std::vector<Kind>& Kinds() {
  static const std::vector<Kind> kinds = [] {
    std::vector<Kind> all = {
        {{.name = "Movement", .length = 1, .loops = true}, {}},
        {{.name = "Attack1", .length = 1.5f, .marks = {{0.6f, "Hit"}}},
         {{0, "Strike", 0},
          {0.32f, "Step", 0.7f},
          {0.6f, "Strike", 1},
          {0.85f, "Strike", 0.95f},
          {1.5f, "Strike", 0}}},
        {{.name = "Attack3", .length = 2.4f, .marks = {{0.7f, "SummonCall"}, {0.7f, "Hit"}}},
         {{0, "Summon", 0}, {0.5f, "Summon", 1}, {1.9f, "Summon", 1}, {2.4f, "Summon", 0}}},
        {{.name = "Attack2", .length = 2, .marks = {{0.05f, "SlamTell"}, {1.25f, "Hit"}}},
         {{0, "Slam", 0},
          {0.75f, "Slam", 1},
          {1.1f, "Slam", 1},
          {1.25f, "Strike", 1},
          {1.6f, "Strike", 0.9f},
          {2, "Strike", 0}}},
        {{.name = "Emote0", .length = 2.4f, .marks = {{0.3f, "Call"}}},
         {{0, "Special", 0}, {0.45f, "Special", 1}, {1.9f, "Special", 1}, {2.4f, "Special", 0}}},
        {{.name = "Emote1", .length = 2.4f, .marks = {{0.3f, "Call"}}},
         {{0, "Summon", 0}, {0.5f, "Summon", 1}, {1.9f, "Summon", 1}, {2.4f, "Summon", 0}}},
        {{.name = "Fall", .length = 0.6f, .holdsEnd = true}, {{0, "Strike", 0}, {0.6f, "Strike", 0.4f}}},
    };
    for (size_t i = 0; i < all.size(); ++i) all[i].motion.id = int(i);
    return all;
  }();
  return kinds;
}

class Set : public engine::MotionSet {
 public:
  Set() {
    for (const Kind& kind : Kinds()) motions.push_back(kind.motion);
  }
};

}  // namespace

const engine::MotionSet& GiantMotions() {
  static const Set set;
  return set;
}

const GiantPosture& GiantAnimator::Posture(const std::string& pose, bool mirrored) {
  auto [found, isNew] = _postures.try_emplace({pose, mirrored});
  if (isNew) found->second = _body.PostureOf(pose, mirrored);
  return found->second;
}

void GiantAnimator::Lay(const engine::PlayingMotion& playing, float weight, GiantPosture& posture) {
  if (!playing.motion || weight <= 0) return;
  const std::vector<Beat>& beats = Kinds().at(size_t(playing.motion->id)).beats;
  if (beats.empty()) return;
  size_t next = 0;
  while (next < beats.size() && beats[next].time <= playing.time) ++next;
  const Beat &a = beats[next ? next - 1 : 0], &b = beats[std::min(next, beats.size() - 1)];
  const float t =
      b.time > a.time ? engine::SmoothStep(engine::Clamp01((playing.time - a.time) / (b.time - a.time))) : 1;
  auto mix = [&](const char* pose, float share) {
    if (_body.Has(pose)) posture.Mix(Posture(pose), share * weight);
  };
  if (std::string_view(a.pose) == b.pose) return mix(b.pose, engine::Lerp(a.share, b.share, t));
  mix(a.pose, a.share * (1 - t));
  mix(b.pose, b.share * t);
}

void GiantAnimator::OnAnimate() {
  constexpr float kBreath = 0.012f, kBreathTime = 3.4f;  // a share of its size, s
  constexpr float kSlowest = 0.03f;                      // strides a second
  const float delta = engine::TheClock().DeltaTime();
  if (delta <= 0) return;
  if (measuresSpeed) MeasureSpeed(delta);
  if (Player().speed <= 0) return;
  _time += delta;
  const float pace = Speed() / (_body.Stride() * _body.GetNode().Scale().y);  // cycles a second
  _goes += ((pace > kSlowest ? 1.0f : 0.0f) - _goes) * std::min(1.0f, delta * 5);
  const float before = _cycle;
  _cycle += pace * delta * (parameters.VelocityZ < 0 ? -1.0f : 1.0f);
  // A foot that was in the air is down again.
  if (std::floor(before * 2 + 0.5f) != std::floor(_cycle * 2 + 0.5f) && !IsInFallPose())
    OnMark("Footstep", _goes);
  _cycle -= std::floor(_cycle);
  if (!IsPosing()) return;

  GiantPosture posture = Posture("Stand");
  const float step = std::cos(_cycle * 2 * engine::kPi);
  posture.Mix(Posture("Step", step < 0), std::fabs(step) * _goes);
  const float breath = std::sin(_time / kBreathTime * 2 * engine::kPi) * kBreath;
  posture.parts[0].size = posture.parts[0].size * Vec3(1 + breath, 1 - breath / 2, 1 + breath);
  for (int index : {kBody, kAction}) {
    const engine::MotionLayer& layer = Player().Layer(index);
    Lay(layer.before, 1 - layer.blend, posture);
    Lay(layer.now, layer.blend, posture);
  }
  _body.Show(posture);
}

}  // namespace npc
