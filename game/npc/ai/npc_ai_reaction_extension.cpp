#include "game/npc/ai/npc_ai_reaction_extension.h"

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/time/worker.h"
#include "game/npc/ai/npc_ai_bones.h"
#include "game/npc/ai/reactions_settings.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/brain/npc_effects.h"
#include "game/npc/puppet/puppet.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"

namespace npc {

using engine::Node;
using engine::Vec3;
using engine::Wait;

namespace {

constexpr float kFleePuppetDelay = 0.1f;  // s, in which the blow may still fell him
constexpr float kPlayersAngle = 1.2f;     // of the detection angle: how exactly the player must look at him

bool HasSounds(const core::SoundsCatalog* catalogue) { return catalogue && catalogue->HasSounds(); }

}  // namespace

NpcAiReactionExtension::NpcAiReactionExtension(NpcBrain& brain, Puppet* puppet,
                                               const ReactionsSettings& settings)
    : _ai(brain), _puppet(puppet), _settings(settings) {}
NpcAiReactionExtension::~NpcAiReactionExtension() = default;

void NpcAiReactionExtension::OnCreated() {
  if (auto* game = scene::GamePlayHandler::Instance) {
    _playerHandler = game->PlayerHandler;
    _playerAttacker = _playerHandler->GetAttacker();
    _eventMachine = game->EventMachine;
    if (_settings.playerAutoDetectionSettings) {
      _playerDetection = std::make_unique<core::Worker>(game, _settings.playerAutoDetectionSettings);
      _playerDetection->SetProcessCallback([this] { return OnDetection(), engine::Routine(); });
    }
  }
  _ai.OnDamage.Add(this, &NpcAiReactionExtension::OnHit);
  _ai.OnWarn.Add(this, &NpcAiReactionExtension::OnWarn);
  _ai.OnFlee.Add(this, &NpcAiReactionExtension::OnFlee);
  if (_puppet) {
    _puppet->OnLoseBalance.Add(this, &NpcAiReactionExtension::OnLoseBalance);
    _puppet->OnRegainBalance.Add(this, &NpcAiReactionExtension::OnRegainBalance);
  }
  NpcAiBones::GetHead(_ai.Animator(), [self = engine::Ref(this)](Node& head) {
    if (self) self->_headTransform = head;
  });
  if (!_playerDetection) _ai.senses.OnPlayerDetected.Add(this, &NpcAiReactionExtension::OnDetection);
}

void NpcAiReactionExtension::OnEnabled() {
  if (_playerDetection) _playerDetection->Start();
}

void NpcAiReactionExtension::OnDisabled() {
  if (_playerDetection) _playerDetection->Stop();
  StopAllCoroutines();
  _seeksEyeContact = _fleeReactionOnRegain = false;
}

// --- speaking ---

const core::SoundInfo& NpcAiReactionExtension::PlayReactionSound(const core::SoundsCatalog& catalogue) {
  const core::SoundInfo& sound = *catalogue.GetRandomSoundInfo();
  _ai.show.PlaySoundClip(engine::TheContent().Find<engine::AudioClip>(sound.Audio().key));
  _settings.TriggerMemeSoundEvent(sound);
  if (sound.IsVoice() && _headTransform && _eventMachine)
    _eventMachine->FireMessageBubble(_headTransform.Get(), sound.Length());
  return sound;
}

void NpcAiReactionExtension::Say(const core::SoundsCatalog* catalogue) {
  if (!HasSounds(catalogue) || !_eventMachine) return;
  PlayReactionSound(*catalogue);
  _lastReactionTime = engine::TheClock().Time();
}

void NpcAiReactionExtension::PlayPositiveReaction() { Say(_settings.PositiveSounds()); }
void NpcAiReactionExtension::PlayNegativeReaction() { Say(_settings.NegativeSounds()); }

bool NpcAiReactionExtension::IsReactionAllowed() const {
  return _playerAttacker &&
         Vec3::Distance(_playerAttacker->Position(), GetNode().Position()) <= _settings.maxReactionDistance &&
         engine::TheClock().Time() - _lastReactionTime > _settings.minTimeBetweenReactions;
}

void NpcAiReactionExtension::StopMovement() {
  if (GetNode().IsActive() && _ai.Agent().IsEnabled()) _ai.walk.StopMovement();
}

void NpcAiReactionExtension::ResumeMovement() {
  if (GetNode().IsActive() && _ai.Agent().IsEnabled() && !_ai.IsControlledByEffect())
    _ai.walk.ResumeMovement();
}

// --- threats, flight and hits ---

// Always: it may be all that the player notices before he is attacked.
void NpcAiReactionExtension::OnWarn() {
  if (IsReactionAllowed()) Say(_settings.failSounds);
}

void NpcAiReactionExtension::OnFlee() {
  ResumeMovement();
  if (!HasSounds(_settings.fleeSounds) || !IsReactionAllowed() || _ai.currentHealth <= 0) return;
  if (!_settings.NeedFleeReaction()) return;
  _lastReactionTime = engine::TheClock().Time();
  if (_puppet) {
    StartCoroutine(CryWhenStanding());
  } else {
    PlayReactionSound(*_settings.fleeSounds);
  }
}

engine::Routine NpcAiReactionExtension::CryWhenStanding() {
  co_yield Wait::Seconds(kFleePuppetDelay);
  _fleeReactionOnRegain = _isUnbalanced;
  if (!_isUnbalanced) PlayReactionSound(*_settings.fleeSounds);
}

void NpcAiReactionExtension::OnRegainBalance() {
  if (_fleeReactionOnRegain && !_ai.IsDead()) PlayReactionSound(*_settings.fleeSounds);
  _isUnbalanced = _fleeReactionOnRegain = false;
}

void NpcAiReactionExtension::OnHit(int) {
  if (_ai.currentHealth < 1) return;
  ResumeMovement();
  _ai.show.PlayHitAnimation();
  if (HasSounds(_settings.hitSounds) && IsReactionAllowed() && _settings.NeedHitReaction())
    Say(_settings.hitSounds);
}

// --- eye contact ---

Node* NpcAiReactionExtension::GetTarget() const { return _ai.show.LookTarget(); }

void NpcAiReactionExtension::OnDetection() {
  if (!HasSounds(_settings.detectSounds) || _playerDetectionStopped || _ai.currentHealth <= 0) return;
  if (!_seeksEyeContact && GetTarget() && _settings.NeedDetectReaction()) StartCoroutine(SeekEyeContact());
}

bool NpcAiReactionExtension::IsEyeContactBlocked() const {
  Vec3 eyes = _playerHandler->IsDriver() ? _playerAttacker->Position() : _playerHandler->GetPosition();
  return !_headTransform || IsCoverBetween(eyes, _headTransform->Position());
}

bool NpcAiReactionExtension::DoEyesMeet() const {
  // Nobody stops for a chat in the middle of a fight or a flight.
  if (_ai.IsInCombat() || _ai.IsControlledByEffect() || _isUnbalanced) return false;
  Vec3 way = GetNode().Position() - _playerAttacker->Position();
  return way.Length() <= _settings.minDetectionDistance &&
         _ai.show.HeadLookAngle() <= _settings.minDetectionAngle &&
         Vec3::Angle(_playerAttacker->Forward().Flat(), way.Flat()) <=
             kPlayersAngle * _settings.minDetectionAngle;
}

engine::Routine NpcAiReactionExtension::SeekEyeContact() {
  _seeksEyeContact = true;
  for (int i = 0; i < _settings.detectionIterations; ++i) {
    co_yield Wait::Seconds(_settings.detectionDelayBetweenIterations);
    if (_ai.currentHealth < 1) break;
    if (!IsReactionAllowed() || IsEyeContactBlocked()) {
      co_yield Wait::Seconds(_settings.detectionDelayBetweenIterations);
    } else if (DoEyesMeet()) {
      const bool looksAnyway = std::exchange(_ai.show.useHeadLook, true);
      co_yield Greet();
      if (!looksAnyway) _ai.show.useHeadLook = false;
      break;
    }
  }
  _seeksEyeContact = false;
}

engine::Routine NpcAiReactionExtension::Greet() {
  const std::vector<int>& emotes = _settings.detectionEmotionsIds;
  _lastReactionTime = engine::TheClock().Time();
  const bool wasToldToStand = _ai.walk.IsStopped();  // a dancer, for example, must not stroll off afterwards
  if (!emotes.empty()) StopMovement();
  co_yield Wait::Seconds(_settings.detectionDelayBeforeSound);
  if (_ai.currentHealth < 1 || _ai.IsInCombat()) co_return;  // either has set him free already
  float length = PlayReactionSound(*_settings.detectSounds).Length();
  if (emotes.empty()) co_return;
  _ai.show.PlayEmoteAnimation(emotes[size_t(engine::TheRandom().Range(0, int(emotes.size())))]);
  co_yield Wait::Seconds(length);
  if (!wasToldToStand) ResumeMovement();
}

}  // namespace npc
