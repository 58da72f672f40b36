/*
 * Builds the local pose anew in each frame from a walking and a running swing, mixed by two
 * weights, plus a short nod for a jump or a landing. State is set from outside and selects what
 * fades in. Step moves the weights, counts the steps and fires the step events.
 */
#include "game/player/camera/sway/headbob_animator.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"

namespace player {

using engine::kPi;
using engine::Quat;
using engine::Vec3;

void HeadbobAnimator::OnDisabled() {
  _shown = State = kStill;
  _stepped = _walk = _run = 0;
  _nodTime = -1;
  GetNode().SetLocalPose({}, {});
}

void HeadbobAnimator::OnAnimate() {
  float time = engine::TheClock().DeltaTime();
  // Only a change starts a nod, so a State that stays at kJump for many frames plays it once.
  if (State != _shown) {
    _shown = State;
    if (State == kJump || State == kLand) {
      _nod = State == kJump ? &_settings.jump : &_settings.landing;
      _nodTime = 0;
    }
  }
  Step(time);

  Vec3 position;
  float pitch = 0, roll = 0;
  // Twice as fast up and down as from side to side; lowest when a foot comes down.
  float dip = -std::cos(_stepped * 2 * kPi), side = std::sin(_stepped * kPi);
  for (auto [clip, share] : {std::pair(&_settings.walking, _walk), std::pair(&_settings.running, _run)}) {
    position += Vec3(side * clip->sway, dip * clip->height, 0) * share;
    pitch -= dip * clip->pitch * share;
    roll -= side * clip->roll * share;
  }
  if (_nodTime >= 0) {
    _nodTime += time;
    if (_nodTime >= _nod->length) {
      _nodTime = -1;
    } else {
      // Quickly down, gently back.
      float share = std::sin(kPi * std::pow(_nodTime / _nod->length, 0.6f));
      // The share peaks at about 0.31 of the length, where the power of 0.6 gives one half and the
      // sine 1.
      position.y -= _nod->height * share;
      pitch += _nod->pitch * share;
    }
  }
  GetNode().SetLocalPose(position, Quat::FromEuler(pitch, 0, roll));
}

void HeadbobAnimator::Step(float time) {
  float change = time / std::max(_settings.blendTime, 1e-3f);
  auto blend = [&](float& share, bool on) { share = engine::Clamp01(share + (on ? change : -change)); };
  blend(_walk, State == kWalk);
  blend(_run, State == kRun);
  if (State != kWalk && State != kRun) {
    // Waits until both swings have faded out, since they still use the count and would jump. From
    // 0.5 the first foot comes down at 1, half a step after he sets off.
    if (_walk + _run == 0) _stepped = 0.5f;  // the next foot is in the air
    return;
  }
  float before = _stepped;
  _stepped += time * (State == kWalk ? _settings.walking : _settings.running).steps;
  // Has to come before the wrap: going from 1.95 to 2.05 passes a whole number, but the wrapped
  // 0.05 would not show it. The wrap is at 2 because the swing to both sides takes two steps.
  bool isDown = std::floor(_stepped) > std::floor(before);
  if (_stepped >= 2) _stepped -= 2;
  if (isDown) (State == kWalk ? OnWalkStep : OnRunStep)();
}

}  // namespace player
