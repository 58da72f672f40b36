/*
 * Advances the motions of each layer, raises their marks and ends, and writes the blended keys to
 * the nodes. Every change of motion goes through Start, which sets up the fade and counts in
 * _starts. OnAnimate first advances the layers, where listeners may start other motions or switch
 * the node off, and then Show rebuilds the pose from the resting places, so nothing adds up from
 * frame to frame.
 */
#include "engine/anim/motion_player.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"

namespace engine {
namespace {

void Move(PlayingMotion& playing, float seconds) {
  if (!playing.motion) return;
  float length = playing.motion->length, time = playing.time + seconds;
  // A loop of 2 s at 1.5 s that moves by 0.75 s comes to 0.25 s; any other motion stops at its
  // length.
  playing.time = playing.motion->loops && length > 0 ? std::fmod(time, length) : std::min(time, length);
}

}  // namespace

bool MotionPlayer::Play(std::string_view name, const MotionStart& start) {
  const Motion* motion = _set && IsActive() ? _set->Find(name) : nullptr;
  if (motion) Start(motion, start);
  return motion != nullptr;
}

bool MotionPlayer::Keep(std::string_view name, const MotionStart& start) {
  return IsPlaying(name, start.layer) || Play(name, start);
}

// Starting nothing lets the old motion fade out like any other change.
void MotionPlayer::Stop(int layer, float fade) { Start(nullptr, {.fade = fade, .layer = layer}); }

void MotionPlayer::SetTrigger(std::string_view name) { Play(name); }

bool MotionPlayer::IsPlaying(std::string_view name, int layer) const {
  const Motion* motion = Layer(layer).now.motion;
  return motion && motion->name == name;
}

float MotionPlayer::LengthOf(std::string_view name) const {
  const Motion* motion = _set ? _set->Find(name) : nullptr;
  return motion ? motion->length : 0;
}

void MotionPlayer::Start(const Motion* motion, const MotionStart& start) {
  MotionLayer& layer = _layers.at(size_t(start.layer));
  bool fades = start.fade > 0;
  // Below half a fade `before` stays: if A has faded to B by 0.3 and C starts, B is dropped and C
  // fades in from A.
  if (!fades) {
    layer.before = {};
  } else if (layer.blend >= 0.5f) {  // in the middle of a fade, the one that shows more fades out
    layer.before = layer.now;
  }
  layer.now = {motion, start.time};
  layer.blend = fades ? 0 : 1;
  layer.fade = start.fade;
  layer.fresh = true;
  ++_starts[size_t(start.layer)];
}

// --- parameters ---

void MotionPlayer::SetFloat(std::string_view parameter, float value) {
  auto found = std::ranges::find(_parameters, parameter, &Parameter::name);
  if (found == _parameters.end()) {
    _parameters.push_back({std::string(parameter), value});
  } else {
    found->value = value;
  }
}

float MotionPlayer::GetFloat(std::string_view parameter) const {
  auto found = std::ranges::find(_parameters, parameter, &Parameter::name);
  return found == _parameters.end() ? 0 : found->value;
}

void MotionPlayer::SetInteger(std::string_view parameter, int value) {
  // An unset parameter reads as 0, so setting it to 0 first starts nothing.
  if (GetFloat(parameter) == float(value)) return;
  SetFloat(parameter, float(value));
  const Motion* motion = _set && IsActive() ? _set->FindState(parameter, value) : nullptr;
  if (motion && motion != _layers[0].now.motion) Start(motion, {.fade = _set->fade});
}

// Only a loop: an attack that has ended does not start again because its state still stands.
const Motion* MotionPlayer::MotionOfState() const {
  for (const MotionSet* set = _set; set; set = set->base) {
    for (const MotionState& state : set->states) {
      if (GetInteger(state.parameter) != state.value) continue;
      // Asked again from _set, so that a nearer set's state for the same value wins over one found
      // in a base.
      const Motion* motion = _set->FindState(state.parameter, state.value);
      if (motion && motion->loops) return motion;
    }
  }
  return nullptr;
}

// --- time ---

void MotionPlayer::OnEnabled() {
  if (!_layers[0].now.motion) Start(MotionOfState(), {});
}

void MotionPlayer::OnDisabled() {
  // Without a fade both motions of the layer are cleared, so Show then puts the moved nodes back
  // to rest.
  for (int layer = 0; layer < kLayers; ++layer) Stop(layer);
  Show();
}

void MotionPlayer::OnAnimate() {
  float seconds = speed * (unscaledTime ? TheClock().UnscaledDeltaTime() : TheClock().DeltaTime());
  for (int layer = 0; layer < kLayers && IsActive(); ++layer) Advance(layer, seconds);
  Show();
}

void MotionPlayer::Advance(int index, float seconds) {
  // Held time also keeps `fresh`, so a mark at the start is still due when time goes on.
  if (seconds <= 0) return;
  MotionLayer& layer = _layers[size_t(index)];
  // Start sets blend below 1 only for a fade above 0, which keeps this division sound.
  if (layer.blend < 1) layer.blend = std::min(1.0f, layer.blend + seconds / layer.fade);
  if (layer.blend >= 1) layer.before = {};
  // The layer's own speed changes its motions but not the length of the fade above.
  seconds *= layer.speed;
  Move(layer.before, seconds);
  const Motion* motion = layer.now.motion;
  if (!motion) return;

  float from = layer.now.time, to = from + seconds;
  // Cleared before the marks are raised, because a listener that starts a motion sets it anew.
  bool fresh = std::exchange(layer.fresh, false);
  unsigned start = _starts[size_t(index)];
  // Comparing motions would miss a listener that starts the same one again; the count does not.
  auto isReplaced = [&] { return start != _starts[size_t(index)]; };
  // Moved before listeners run: they see the new time, and a motion they start is not advanced by
  // this step.
  Move(layer.now, seconds);
  RaiseMarks(*motion, from, to, fresh);
  if (isReplaced() || to < motion->length) return;
  // In a loop of 1 s, a step from 0.9 to 1.1 raises the marks after 0.9 above, and here those from
  // 0 to 0.1.
  if (motion->loops) return RaiseMarks(*motion, 0, layer.now.time, true);
  // The end was told in an earlier step. A fresh motion that starts at its very end still gets its
  // OnEnded.
  if (from >= motion->length && !fresh) return;  // it holds its end

  OnEnded(*motion);
  if (isReplaced() || motion->holdsEnd) return;
  Start(index == 0 ? MotionOfState() : nullptr, {.fade = _set ? _set->fade : 0, .layer = index});
}

void MotionPlayer::RaiseMarks(const Motion& motion, float from, float to, bool includesStart) {
  for (const MotionMark& mark : motion.marks) {
    // `from` is left out and `to` included, so a mark on the border of two steps is raised once.
    bool isDue = mark.time <= to && (mark.time > from || (includesStart && mark.time == from));
    if (isDue && IsActive()) OnMark(mark.name);
  }
}

// --- keys ---

void MotionPlayer::Show() {
  for (Target& target : _targets) target.position = target.rotation = target.scale = {};
  for (const MotionLayer& layer : _layers) {
    Add(layer.before, layer.weight * (1 - layer.blend));
    Add(layer.now, layer.weight * layer.blend);
  }
  // Targets stay listed when no motion moves them any more; their sums are then zero, which
  // returns them to rest.
  for (const Target& target : _targets) {
    if (!target.node) continue;
    target.node->SetLocalPose(target.restPosition + target.position,
                              target.restRotation * Quat::FromEuler(target.rotation));
    target.node->SetLocalScale(target.restScale * (Vec3::One() + target.scale));
  }
}

void MotionPlayer::Add(const PlayingMotion& playing, float weight) {
  if (!playing.motion || weight <= 0) return;
  for (const TimelineTrack& track : playing.motion->tracks) {
    TimelineKey key = track.Sample(playing.time);
    Target& target = TargetOf(track.name);
    target.position += key.position * weight;
    target.rotation += key.rotation * weight;
    // Summed as the difference from 1, so a scale of 2 at half weight gives 1.5.
    target.scale += (key.scale - Vec3::One()) * weight;
  }
}

// A node rests where it stands when a motion first moves it. Sets are shared, so a node may well be missing.
MotionPlayer::Target& MotionPlayer::TargetOf(const std::string& name) {
  auto found = std::ranges::find(_targets, name, &Target::name);
  if (found != _targets.end()) return *found;
  // Kept even when no node is found, so the search is not repeated. Adding may move the vector, so
  // an earlier reference must not be used after this.
  Target& target = _targets.emplace_back();
  target.name = name;
  target.node = name == GetNode().name ? &GetNode() : GetNode().FindBelow(name);
  if (target.node) {
    target.restPosition = target.node->LocalPosition();
    target.restRotation = target.node->LocalRotation();
    target.restScale = target.node->LocalScale();
  }
  return target;
}

}  // namespace engine
