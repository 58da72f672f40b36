#include "game/npc/model/npc_animator.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/node.h"

namespace npc {

using engine::Motion;

namespace {

constexpr float kFade = 0.25f, kActionFade = 0.08f;  // s

// Generous: the view may be wide, turn quickly, or show only his shadow.
bool IsOnScreen(engine::Vec3 position) {
  constexpr float kAlwaysSeen = 6;  // m
  constexpr float kWidestCosine = 0.2f;
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return true;
  engine::Vec3 way = position - camera->GetNode().Position();
  float distance = way.Length();
  return distance < kAlwaysSeen ||
         engine::Vec3::Dot(way, camera->GetNode().Forward()) > kWidestCosine * distance;
}

const Motion* At(const std::vector<const Motion*>& motions, int index) {
  return index >= 0 && index < int(motions.size()) ? motions[size_t(index)] : nullptr;
}

}  // namespace

NpcAnimator::NpcAnimator(engine::MotionPlayer& player) : _player(player) {
  _movement = Find("Movement");
  _idles = FindSeries("Idle", 1);
  _emotes = FindSeries("Emote", 0);
  _attacks = FindSeries("Attack", 1);
  _hits[size_t(HitKind::Plain)] = FindSeries("Hit", 1);
  _hits[size_t(HitKind::Combat)] = FindSeries("CombatHit", 1);
  _hits[size_t(HitKind::Ranged)] = FindSeries("RangedHit", 1);
  player.OnMark.Add(this, &NpcAnimator::ForwardMark);
}

const Motion* NpcAnimator::Find(std::string_view name) const {
  return _player.Set() ? _player.Set()->Find(name) : nullptr;
}

NpcAnimator::Motions NpcAnimator::FindSeries(const std::string& name, int first) const {
  Motions series;
  while (const Motion* motion = Find(name + std::to_string(first++))) series.push_back(motion);
  return series;
}

void NpcAnimator::MeasureSpeed(float delta) {
  constexpr float kFastest = 14;  // m/s; whoever is faster was put somewhere else
  const engine::Vec3 position = GetNode().Position();
  const engine::Vec3 moved =
      GetNode().Rotation().Inverse() * (position - std::exchange(_lastPosition, position).value_or(position));
  float x = moved.x / delta, z = moved.z / delta;
  if (x * x + z * z > kFastest * kFastest) x = z = 0;
  const float follow = std::min(1.0f, delta * 9);
  parameters.VelocityX += (x - parameters.VelocityX) * follow;
  parameters.VelocityZ += (z - parameters.VelocityZ) * follow;
}

float NpcAnimator::Speed() const { return std::hypot(parameters.VelocityX, parameters.VelocityZ); }

const Motion* NpcAnimator::PlayAction(const Motion* motion) {
  if (motion && _player.speed > 0 && !_isDown)
    _player.Play(motion->name, {.fade = kActionFade, .layer = kAction});
  return motion;
}

const Motion* NpcAnimator::Attack() { return _attack = PlayAction(At(_attacks, parameters.AttackIndex - 1)); }
const Motion* NpcAnimator::Shoot() { return PlayAction(Find("Shoot")); }

const Motion* NpcAnimator::HitExtended() {
  if (_attack && _player.Layer(kAction).now.motion == _attack) return nullptr;
  return PlayAction(At(_hits[size_t(parameters.hitKind)], parameters.HitIndexExtended - 1));
}

const Motion* NpcAnimator::Emote(int id) {
  const Motion* motion = At(_emotes, id);
  if (!motion || _isDown) return nullptr;
  _once = motion, _onceLeft = motion->length - kFade;
  PlayBody(motion, kFade);
  return motion;
}

void NpcAnimator::StopEmote() {
  if (!_isDown) _once = nullptr;
}

void NpcAnimator::Fall() {
  _isDown = true;
  _once = Find("Fall");
  _player.Stop(kAction);
}

void NpcAnimator::Die() {
  Fall();
  if (const Motion* death = Find("Death")) _once = death;
  parameters = {};
}

const Motion* NpcAnimator::GetUp(bool frontUp) {
  _isDown = true;
  _once = Find(frontUp ? "GetUpBack" : "GetUpFront");
  PlayBody(_once, 0);
  return _once;
}

void NpcAnimator::LeaveFall(float fade) {
  if (!_isDown) return;
  _isDown = false, _once = nullptr;
  PlayBody(_movement, fade);
}

NpcAnimator::State NpcAnimator::Remember() const { return {parameters, _player.Remember()}; }

void NpcAnimator::Restore(const State& state) {
  parameters = state.parameters;
  _player.Restore(state.layers);
}

void NpcAnimator::Reset() {
  Restore({});
  overlay = {};
  _once = _attack = nullptr;
  _isDown = false;
}

const Motion* NpcAnimator::Wanted() const {
  if (_once) return _once;
  if (parameters.Swimming) return _movement;
  if (const Motion* emote = At(_emotes, parameters.LoopEmote)) return emote;
  if (parameters.Stance) return parameters.Stance;
  const Motion* idle = parameters.IdleActive ? At(_idles, parameters.IdleIndex - 1) : nullptr;
  return idle ? idle : _movement;
}

void NpcAnimator::PlayBody(const Motion* motion, float fade) {
  if (!motion) return _player.Stop(kBody, fade);
  // Two who do the same don't do it in step.
  constexpr float kGolden = 0.618034f;
  float start = motion->loops ? engine::Repeat(float(ObjectId() % 997) * kGolden, 1) * motion->length : 0;
  _player.Play(motion->name, {.fade = fade, .layer = kBody, .time = start});
}

void NpcAnimator::OnUpdate() {
  _isSeen = culling == Culling::AlwaysAnimates || IsOnScreen(GetNode().Position());
  _player.speed = _isSeen || culling == Culling::KeepsTime ? 1 : 0;
  if (_once && !_isDown) {
    _onceLeft -= engine::TheClock().DeltaTime();
    if (_onceLeft <= 0) _once = nullptr;
  }
  const Motion* wanted = Wanted();
  if (wanted != _player.Layer(kBody).now.motion) PlayBody(wanted, kFade);
}

}  // namespace npc
