#include "game/npc/beasts/beast_sounds.h"

#include "engine/audio/audio.h"
#include "engine/base/rng.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/model/npc_animator.h"

ENGINE_ASSET(npc::BeastSoundsSettings);

namespace npc {

void BeastSoundsSettings::SoundGroup::Fields(engine::Archive& a) {
  a("clips", clips)("volume", volume)("pitchSpread", pitchSpread);
}

void BeastSoundsSettings::Fields(engine::Archive& a) {
  a("steps", steps)("flaps", flaps)("swimStrokes", swimStrokes)("breath", breath)("splash", splash);
  a("landing", landing)("call", call)("bite", bite)("hurt", hurt)("hungry", hungry)("joy", joy)("dig", dig);
}

void BeastSounds::OnCreated() {
  auto* brain = GetNode().GetComponent<NpcBrain>();
  if (!brain) return;
  brain->Animator().OnMark.Add(this, &BeastSounds::OnMark);
  brain->OnDamage.Add(this, [this](int) { Play(_settings.hurt); });
  brain->combat.OnAttack.Add(this, [this] { Play(_settings.bite); });
}

void BeastSounds::OnMark(std::string_view mark, float weight) {
  constexpr float kHeard = 0.3f;
  if (mark == "Footstep" && weight > kHeard) Play(_settings.steps);
  if (mark == "Flap") Play(_settings.flaps);
  if (mark == "SwimStroke") Play(_settings.swimStrokes);
  if (mark == "Call") Play(_settings.call);
  if (mark == "Whine") Play(_settings.hungry);
  if (mark == "Joy") Play(_settings.joy);
  if (mark == "Scratch") Play(_settings.dig);
}

void BeastSounds::Play(const BeastSoundsSettings::SoundGroup& group) {
  if (isSilent || !_source.IsActive() || group.clips.empty()) return;
  engine::Rng& random = engine::TheRandom();
  const engine::AudioClip* clip = group.clips[size_t(random.Range(0, int(group.clips.size())))];
  if (!clip) return;
  _source.pitch = 1 + random.Range(-group.pitchSpread, group.pitchSpread);
  _source.PlayOneShot(clip, group.volume);
}

}  // namespace npc
