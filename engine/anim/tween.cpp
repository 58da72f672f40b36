/*
 * Runs functions of time once a frame until they finish, are stopped, or lose their owner. Tween
 * handles and the list in Tweens share one TweenState, so a handle stays valid after its tween has
 * left the list. Tweens::Run advances each live state, which waits out its delay, calls onStart,
 * and then calls its step with an eased share. The node tweens further down are step functions
 * handed to the same Run.
 */
#include "engine/anim/tween.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/engine.h"
#include "engine/scene/node.h"

namespace engine {
namespace detail {

// Relies on the order of TweenStatus: everything below Cancelled is still alive, and the rest is
// over.
struct TweenState {
  std::function<void(float)> step;
  TweenOptions options;
  Life owner;
  TweenStatus status = TweenStatus::Delayed;
  float time = 0;
  bool begun = false, fresh = false;  // fresh: made in this frame, whose time doesn't count
  TaskSource<> end;

  // An empty owner means that none was given, and such a tween is never cancelled for it.
  bool OwnerIsGone() const { return !owner.IsEmpty() && !owner.IsAlive(); }
  void Over(TweenStatus how) {
    // Set before any callback, so that onComplete already sees the tween as over. The callbacks
    // are moved out or cleared so that the state no longer holds their captures; whoever awaits
    // the end is released in every case.
    status = how;
    step = nullptr;  // lets go of what it holds
    options.onStart = nullptr;
    auto complete = std::move(options.onComplete);
    options.onComplete = nullptr;
    if (how == TweenStatus::Finished && complete) Guard("the end of a tween", complete);
    end.TryFinish();
  }
  // Calls are guarded one by one: a failing step ends its tween.
  void Step(float share) {
    auto call = step;  // it may stop itself
    // The status is checked because the step may have ended the tween before it failed.
    if (call && !Guard("a tween", [&] { call(options.ease(share)); }) && status < TweenStatus::Cancelled) {
      Over(TweenStatus::Cancelled);
    }
  }
  void Begin() {
    begun = true;
    status = TweenStatus::Running;
    if (auto start = std::move(options.onStart)) Guard("the start of a tween", start);
  }
  void Advance(float delta) {
    time += delta;
    // Time beyond the delay isn't lost: with a delay of 0.5, a time of 0.6 starts 0.1 into the
    // way.
    if (time < options.delay) return;
    if (!begun) Begin();
    if (status != TweenStatus::Running) return;
    float length = options.duration, gone = time - options.delay;
    if (options.loop == Loop::None || length <= 0) {
      // A length of 0 is always the last step, so it never reaches the division. A loop without
      // length ends here as well.
      bool last = gone >= length;
      Step(last ? 1 : gone / length);
      if (last && status == TweenStatus::Running) Over(TweenStatus::Finished);
      return;
    }
    float turns = gone / length, whole = std::floor(turns), share = turns - whole;
    // Odd turns run backwards: with a duration of 1, 1.25 seconds give a share of 0.25, turned
    // into 0.75. The curve is applied afterwards, in Step.
    if (options.loop == Loop::PingPong && std::fmod(whole, 2.0f) == 1) share = 1 - share;
    Step(share);
  }
};

}  // namespace detail

TweenStatus Tween::Status() const {
  if (!_state) return TweenStatus::Finished;
  // The next frame will notice it; until then nothing may call into the dead.
  return _state->status < TweenStatus::Cancelled && _state->OwnerIsGone() ? TweenStatus::Cancelled
                                                                          : _state->status;
}
void Tween::Stop() {
  if (!IsOver()) _state->Over(TweenStatus::Stopped);
}
void Tween::Finish() {
  if (IsOver()) return;
  // A tween still in its delay has to begin first, since onStart may be what reads the starting
  // pose. Each callback may stop the tween, hence the repeated checks.
  if (!_state->begun) _state->Begin();
  if (IsOver()) return;
  _state->Step(1);
  if (!IsOver()) _state->Over(TweenStatus::Finished);
}
Task<> Tween::End() const { return _state && !IsOver() ? _state->end.Task() : Task<>::Done(); }

Tweens::Tweens(Clock& clock) : _clock(clock) {}
Tweens::~Tweens() = default;

Tween Tweens::Run(const Tracked* owner, std::function<void(float)> step, TweenOptions options) {
  Tween tween;
  tween._state = std::make_shared<detail::TweenState>();
  tween._state->step = std::move(step);
  tween._state->options = std::move(options);
  if (!tween._state->options.ease) tween._state->options.ease = ease::InOut;
  if (owner) tween._state->owner = owner->Life();
  // One made outside Run gets no time at its first step and so shows its start. One made by a step
  // isn't in the list being walked; it first advances a frame later, by that frame's full time.
  tween._state->fresh = !_inRun;
  _running.push_back(tween._state);
  return tween;
}

Tween Tweens::Float(const Tracked* owner, float from, float to, std::function<void(float)> set,
                    TweenOptions options) {
  return Value<float>(owner, from, to, std::move(set), std::move(options));
}

void Tweens::StopAll() {
  // The list is taken out first, so a tween started meanwhile joins the new list and isn't
  // stopped.
  for (auto& tween : std::exchange(_running, {})) {
    if (tween->status < TweenStatus::Cancelled) tween->Over(TweenStatus::Stopped);
  }
}

void Tweens::StopAll(const Tracked& owner) {
  // A copy, because ending a tween may run code that changes the list. Ended ones stay in _running
  // until the next Run removes them.
  auto all = _running;
  for (auto& tween : all) {
    if (tween->owner == owner.Life() && tween->status < TweenStatus::Cancelled)
      tween->Over(TweenStatus::Stopped);
  }
}

void Tweens::Run() {
  auto now = _running;  // a step may start and stop others
  _inRun = true;
  for (auto& tween : now) {
    if (tween->status >= TweenStatus::Cancelled) continue;
    // Checked before the step, which may hold references into the owner.
    if (tween->OwnerIsGone()) {
      tween->Over(TweenStatus::Cancelled);
      continue;
    }
    float delta = tween->options.unscaled ? _clock.UnscaledDeltaTime() : _clock.DeltaTime();
    tween->Advance(std::exchange(tween->fresh, false) ? 0 : delta);
  }
  _inRun = false;
  std::erase_if(_running, [](auto& tween) { return tween->status >= TweenStatus::Cancelled; });
}

// --- poses -------------------------------------------------------------------------------------------------

namespace {

using Getter = Vec3 (*)(const Node&);
using Setter = void (*)(Node&, Vec3);

Tween TweenPose(Node& node, Getter get, Setter set, const Vec3* from, Vec3 to, TweenOptions options) {
  // Shared by onStart and the step: without from it is filled only when the delay is over.
  auto start = std::make_shared<Vec3>(from ? *from : Vec3());
  if (!from) {  // only known when the delay is over
    options.onStart = [&node, get, start, then = std::move(options.onStart)] {
      *start = get(node);
      if (then) then();
    };
  }
  return TheTweens().Run(
      &node, [&node, set, start, to](float t) { set(node, *start + (to - *start) * t); }, std::move(options));
}

Vec3 GetPosition(const Node& node) { return node.LocalPosition(); }
void SetPosition(Node& node, Vec3 value) { node.SetLocalPosition(value); }
Vec3 GetEuler(const Node& node) { return node.LocalRotation().Euler(); }
// Angles are blended one by one: from 0 to 360 passes through 180 and makes a whole turn.
void SetEuler(Node& node, Vec3 value) { node.SetLocalRotation(Quat::FromEuler(value)); }
Vec3 GetScale(const Node& node) { return node.LocalScale(); }
void SetScale(Node& node, Vec3 value) { node.SetLocalScale(value); }

}  // namespace

Tween TweenLocalPosition(Node& node, Vec3 to, TweenOptions options) {
  return TweenPose(node, GetPosition, SetPosition, nullptr, to, std::move(options));
}
Tween TweenLocalPosition(Node& node, Vec3 from, Vec3 to, TweenOptions options) {
  return TweenPose(node, GetPosition, SetPosition, &from, to, std::move(options));
}
Tween TweenLocalRotation(Node& node, Vec3 to, TweenOptions options) {
  return TweenPose(node, GetEuler, SetEuler, nullptr, to, std::move(options));
}
Tween TweenLocalRotation(Node& node, Vec3 from, Vec3 to, TweenOptions options) {
  return TweenPose(node, GetEuler, SetEuler, &from, to, std::move(options));
}
Tween TweenLocalScale(Node& node, Vec3 to, TweenOptions options) {
  return TweenPose(node, GetScale, SetScale, nullptr, to, std::move(options));
}
Tween TweenLocalScale(Node& node, Vec3 from, Vec3 to, TweenOptions options) {
  return TweenPose(node, GetScale, SetScale, &from, to, std::move(options));
}

Tween TweenRotateBy(Node& node, Vec3 euler, bool inWorld, TweenOptions options) {
  auto done = std::make_shared<float>(0.0f);  // by steps, so that others may turn it too
  return TheTweens().Run(
      &node,
      [&node, euler, inWorld, done](float t) {
        // Adds only what is new since the last step: for 90 degrees, going from 0.25 to 0.5 turns
        // by 22.5. A share that falls back turns the node back.
        Quat turn = Quat::FromEuler(euler * (t - *done));
        *done = t;
        if (inWorld) {
          // Multiplying on the left turns about the world's axes, on the right about the node's
          // own.
          node.SetRotation(turn * node.Rotation());
        } else {
          node.SetLocalRotation(node.LocalRotation() * turn);
        }
      },
      std::move(options));
}

Tween TweenShake(Node& node, Vec3 about, Vec3 intensity, TweenOptions options) {
  // Replaces the caller's curve, so the shaking dies down evenly.
  options.ease = ease::Linear;
  // Three sines that never meet; each shake of a run begins elsewhere.
  float phase = float(node.ObjectId() % 97);
  return TheTweens().Run(
      &node,
      [=, &node](float t) {
        // The angle follows the share, not seconds, so a longer shake is a slower one. At t = 1
        // nothing is left, which puts the node exactly at about.
        float left = 1 - t, angle = t * 60;
        Vec3 offset(std::sin(angle * 1.13f + phase), std::sin(angle * 1.37f + phase * 2),
                    std::sin(angle * 0.89f + phase * 3));
        node.SetLocalPosition(about + intensity * offset * left);
      },
      std::move(options));
}

}  // namespace engine
