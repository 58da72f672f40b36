#include "game/npc/ai/npc_ai_show_extensions.h"

#include "engine/anim/ik.h"
#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particles.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/catalogues.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/model/npc_animator.h"
#include "game/weapons/special/crowd/fun_effects_interactive_playlist.h"

namespace npc {

using engine::Vec3;

// --- the head ---

NpcLookAt::NpcLookAt(NpcBrain& brain, engine::Node& head) : _ai(brain), _head(head) {}

void NpcLookAt::OnAnimate() {
  constexpr float kWidest = 100;  // degrees; nobody looks over his shoulder
  constexpr float kSpeed = 4;     // of the weight, a second
  float delta = engine::TheClock().DeltaTime();
  if (delta <= 0 || !_ai.Animator().IsPosing()) return;
  engine::Node* target = _ai.show.useHeadLook && !_ai.IsFleeing() ? _ai.show.LookTarget() : nullptr;
  bool looks = target && _ai.show.HeadLookAngle() <= kWidest;
  if (looks) _point = Target(target).AimPoint(_ai.senses.Eyes());
  _weight = engine::MoveTowards(_weight, looks ? 1.0f : 0.0f, kSpeed * delta);
  if (_weight > 0) engine::TurnHead(*_head, GetNode().Rotation(), _point, _weight);
}

// --- the tell ---

void NpcAiAttackTellExtension::OnCreated() { _ai.OnDeath.Add(this, &NpcAiAttackTellExtension::Stop); }

void NpcAiAttackTellExtension::AttackTell() {
  if (_ai.IsDead()) return;
  _startTime = engine::TheClock().Time();
  _isActive = true;
}

void NpcAiAttackTellExtension::OnUpdate() {
  if (!_isActive) return;
  float time = engine::TheClock().Time() - _startTime;
  if (time > maxDuration || _ai.IsDead()) return Stop();
  Glow(color * (rampTime > 0 ? engine::Clamp01(time / rampTime) : 1));
}

void NpcAiAttackTellExtension::Stop() {
  if (std::exchange(_isActive, false)) Glow({0, 0, 0, 1});
}

void NpcAiAttackTellExtension::Glow(engine::Color emission) {
  for (engine::MeshRenderer* renderer : _renderers) renderer->emission = emission;
}

// --- footsteps ---

void NpcAiFootstepExtension::OnCreated() {
  _ai.Animator().OnMark.Add(this, [this](std::string_view mark, float weight) {
    if (mark == "Footstep") Footstep(weight);
  });
}

engine::AudioSource& NpcAiFootstepExtension::Source() {
  if (_source) return *_source;
  _source = GetNode().AddComponent<engine::AudioSource>();
  if (const engine::AudioSource* voice = _ai.show.voice.Get()) {
    _source->group = voice->group;
    _source->spatialBlend = voice->spatialBlend;
    _source->minDistance = voice->minDistance;
    _source->maxDistance = voice->maxDistance;
    _source->dopplerLevel = voice->dopplerLevel;
  }
  return *_source;
}

void NpcAiFootstepExtension::Footstep(float weight) {
  constexpr float kRunsFrom = 0.25f;  // m/s above its walking speed
  const BrainShow& show = _ai.show;
  float now = engine::TheClock().Time(), speed = _ai.Agent().Velocity().Length();
  if (_ai.IsDead() || !_ai.IsInitialized() || show.footstepSounds.empty()) return;
  if (weight < 0.5f || now - _lastStep < MinInterval || speed < MovingSpeed) return;
  _lastStep = now;
  Source().Stop();
  Source().PlayOneShot(
      show.footstepSounds[size_t(engine::TheRandom().Range(0, int(show.footstepSounds.size())))],
      speed > _ai.walk.walkSpeed + kRunsFrom ? show.runFootstepVolume : show.walkFootstepVolume);
  ++StepCount;
}

// --- the fun weapons ---

namespace {

using Playlist = weapons::FunEffectsInteractivePlaylist;

// It is heard from where the particles come.
Playlist& AddPlaylist(engine::ParticleSystem& particles, const char* catalog) {
  auto& source = particles.GetNode().AddComponent<engine::AudioSource>();
  source.group = engine::TheContent().Find<engine::MixerGroup>("mixer/voices");
  source.spatialBlend = 1;
  source.minDistance = 6;
  auto& playlist = particles.GetNode().AddComponent<Playlist>(
      engine::TheContent().Find<core::SoundsCatalog>(catalog), source);
  playlist.SetEnabled(false);
  return playlist;
}

void SetFunEffect(engine::ParticleSystem& particles, Playlist& playlist, bool on) {
  on ? particles.Play() : particles.StopEmitting();
  if (on) playlist.RandomizeStartIndex();
  playlist.SetEnabled(on);
}

}  // namespace

NpcAiFunEffectsExtension::NpcAiFunEffectsExtension(engine::ParticleSystem& fartParticles,
                                                   engine::ParticleSystem& vomitParticles)
    : _fartParticles(fartParticles),
      _vomitParticles(vomitParticles),
      _fartPlaylist(AddPlaylist(fartParticles, "weapons/farts")),
      _vomitPlaylist(AddPlaylist(vomitParticles, "weapons/vomiting")) {}

void NpcAiFunEffectsExtension::StartFart() { SetFunEffect(_fartParticles, _fartPlaylist, true); }
void NpcAiFunEffectsExtension::StopFart() { SetFunEffect(_fartParticles, _fartPlaylist, false); }
void NpcAiFunEffectsExtension::StartVomiting() { SetFunEffect(_vomitParticles, _vomitPlaylist, true); }
void NpcAiFunEffectsExtension::StopVomiting() { SetFunEffect(_vomitParticles, _vomitPlaylist, false); }

NpcAiBoxColliderResizeExtension::NpcAiBoxColliderResizeExtension(NpcBrain& system,
                                                                 engine::BoxCollider& boxCollider,
                                                                 Vec3 size) {
  system.OnStart.Add(this, [box = engine::Ref(boxCollider), size] { box->Set(size, box->Center()); });
}

}  // namespace npc
