#include "game/wanted/zones/jet/jet_presence.h"

#include "engine/async/task.h"
#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/render/trail.h"
#include "game/wanted/zones/zones_settings.h"

namespace wanted {

using engine::Node;
using engine::Ref;
using engine::TrailRenderer;

namespace {

engine::Task<> FadeOut(Ref<TrailRenderer> trail) {
  trail->emitting = false;
  co_await engine::Delay(trail->time);
  if (trail) trail->GetNode().Destroy();
}

}  // namespace

void JetPresence::Dispose() {
  Clear(false);
  if (_audio) _audio->GetNode().Destroy();
}

void JetPresence::Rig(Node& jet) {
  _engine = jet.GetFirstBelow<engine::AudioSource>();
  if (_engine) _engineMinDistance = std::exchange(_engine->minDistance, _settings.EngineMinDistance);
  if (_settings.ContrailColor.a > 0) {
    const engine::Vec3 right = _settings.ContrailOffset;
    AddContrail(jet, right);
    AddContrail(jet, {-right.x, right.y, right.z});
  }
  _playerDistance = std::numeric_limits<float>::max();
  PlayOneShot(_settings.ArrivalSound, _settings.ArrivalVolume);
}

void JetPresence::AddContrail(Node& jet, engine::Vec3 offset) {
  Node& node = Node::Create("Contrail", &jet);
  node.SetLocalPosition(offset);
  auto& trail = node.AddComponent<TrailRenderer>();
  trail.time = _settings.ContrailSeconds;
  trail.minDistance = 1;
  trail.width = _settings.ContrailWidth;
  trail.endWidth = 0;
  trail.color = trail.endColor = _settings.ContrailColor;
  _contrails.emplace_back(trail);
}

void JetPresence::Clear(bool fadesContrails) {
  if (_engine) _engine->minDistance = _engineMinDistance;
  _engine.Clear();
  for (const Ref<TrailRenderer>& trail : std::exchange(_contrails, {})) {
    if (trail) fadesContrails ? FadeOut(trail).Forget() : trail->GetNode().Destroy();
  }
}

// Just after the closest pass, and the louder the closer that was.
void JetPresence::UpdateFlyby(float distanceToPlayer) {
  const float before = std::exchange(_playerDistance, distanceToPlayer), now = engine::TheClock().Time();
  if (distanceToPlayer <= before || before >= _settings.FlybyDistance || now < _nextFlybyTime) return;
  _nextFlybyTime = now + _settings.FlybyCooldown;
  PlayOneShot(_settings.FlybySound, _settings.FlybyVolume * (1 - before / _settings.FlybyDistance));
}

void JetPresence::PlayRadio() {
  const auto& calls = _settings.TheftRadioSounds;
  if (calls.empty()) return;
  PlayOneShot(calls[size_t(engine::TheRandom().Range(0, int(calls.size())))], _settings.TheftRadioVolume);
}

void JetPresence::PlayLockOn() { PlayOneShot(_settings.LockOnSound, _settings.LockOnVolume); }

void JetPresence::PlayOneShot(const engine::AudioClip* clip, float volume) {
  if (!clip) return;
  if (!_audio) {
    _audio = Node::Create("JetChaseAudio").AddComponent<engine::AudioSource>();
    _audio->group = _settings.ArrivalSoundOutput;
  }
  _audio->PlayOneShot(clip, volume);
}

}  // namespace wanted
