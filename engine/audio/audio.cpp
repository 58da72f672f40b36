/*
 * Keeps the list of sounding voices and carries it forward once a frame, whether or not there is a
 * device to hear it on. Starting a sound appends a voice and leaves the device alone; Update then
 * moves the voices' clocks, drops the finished ones, works out how each reaches the ears and hands
 * the loudest to the device. Sources and listeners work on the same shared state: a source keeps
 * no voice of its own but finds its voices by comparing their source with itself. Shape must come
 * before Sound in a frame, because loudness decides who gets a device voice.
 */
#include "engine/audio/audio.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <unordered_map>

#include "engine/app/application.h"
#include "engine/audio/device.h"
#include "engine/audio/synth.h"
#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/base/rng.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/node.h"

namespace engine {

void MixerGroup::Fields(Archive& a) { a("parent", parent, engine::MayBeMissing)("volume", volume); }
ENGINE_ASSET(MixerGroup);

namespace {

// One sound under way. The clock in time runs on even while device is -1, so an unheard voice ends
// when it should and can be taken up later at the right place. For a voice with a source, the
// source's group replaces the voice's own, and its volume and pitch are read anew each frame.
struct Voice {
  const AudioClip* clip;
  const MixerGroup* group = nullptr;
  Ref<AudioSource> source;  // empty: on its own
  bool isMain = false;      // the source's clip, not a one-shot
  bool loop = false, held = false, placed = false, isOver = false;
  bool isDouble = false;  // began together with another copy of itself, which is heard for both
  Vec3 position;
  float volume = 1, pitch = 1;  // of its own; the source's come on top
  float time = 0;
  int variant = 0, device = -1;
  bool isListed = false;  // in a recording
  float distance = -1;    // at the last frame, for the Doppler effect
  SoundDevice::Shape shape{};
};

// The run-time volume of a group, on its way to a goal. The exact comparison in Move relies on
// MoveTowards landing on the goal itself; the speed then drops to 0 and the level rests.
struct Level {
  float volume = 1, to = 1, speed = 0;  // speed: a second; 0: rests
  void Move(float delta) {
    if (speed > 0) volume = MoveTowards(volume, to, speed * delta);
    if (volume == to) speed = 0;
  }
};

}  // namespace

// The state that sources and listeners share as friends of Audio. The device is null in a silent
// game; a voice gets a number of 0 or more only from a device, so testing voice.device also tells
// that there is one to call.
struct Audio::Inside {
  std::unique_ptr<SoundDevice> device;
  std::vector<Voice> voices;
  std::vector<AudioListener*> listeners;
  std::unordered_map<const MixerGroup*, Level> levels;
  std::unordered_map<const MixerGroup*, float> pitches;
  Rng random{99};  // its own: what is heard must not change the game
  float masterVolume = 1;
  float room = 1;  // see MakeRoom
  bool paused = false;

  // Multiplies the way up to the top group: master 0.5, a group mixed at 0.8 and set to 0.5, in a
  // parent at 1, give 0.2. The limit of 16 steps ends the walk even if the parents form a ring.
  float VolumeOf(const MixerGroup* group) const {
    float volume = masterVolume;
    for (int depth = 0; group && depth < 16; group = group->parent, ++depth) {
      auto level = levels.find(group);
      volume *= group->volume * (level == levels.end() ? 1 : level->second.volume);
    }
    return volume;
  }

  // As the factors are multiplied, a single group at 0 anywhere on the way up brings the whole
  // pitch to 0. Advance then adds no time and IsMute silences the voice, which is how a group is
  // held.
  float PitchOf(const Voice& voice) const {
    const AudioSource* source = voice.source.Get();
    float pitch = voice.pitch * (source ? source->pitch : 1);
    const MixerGroup* group = source ? source->group : voice.group;
    for (int depth = 0; group && depth < 16; group = group->parent, ++depth) {
      if (auto own = pitches.find(group); own != pitches.end()) pitch *= own->second;
    }
    return pitch;
  }

  // The reference points into the vector, so fill in the voice at once: the next Start or Stop may
  // move it.
  Voice& Start(const AudioClip* clip) {
    Voice voice;
    voice.clip = clip;
    voice.variant = clip->Recipe()->variants > 1 ? random.Range(0, clip->Recipe()->variants) : 0;
    voices.push_back(voice);
    return voices.back();
  }
  // The device is told first, since erasing a voice loses its number and the sound could no longer
  // be reached. The test is asked twice about a voice and must answer the same both times.
  template <class Test>
  void Stop(Test test) {
    for (Voice& voice : voices) {
      if (test(voice) && voice.device >= 0) device->Stop(voice.device);
    }
    std::erase_if(voices, test);
  }
  std::ofstream listing;              // beside a recording
  double recorded = 0, nextLine = 0;  // seconds into it

  bool Advance(Voice& voice, float delta);  // false at its end
  void Shape(Voice& voice, float delta);
  bool IsMute(const Voice& voice) const;
  void SkipDoubles(const std::vector<Voice*>& byLoudness) const;
  void MakeRoom(float delta);
  void Sound(float delta);
  void Record(double seconds);
};

Audio::Audio(const EngineOptions& options, Application& application) : _in(std::make_unique<Inside>()) {
  // Hooked up before the early return below, so that a game without a window holds its voices in
  // the background too.
  application.OnPause.Add([this](bool paused) { SetPaused(paused); });
  if (!options.hasWindow) return;  // nobody listens
  try {
    _in->device = std::make_unique<SoundDevice>("");
  } catch (const Error& error) {
    log::Info("[Audio] {} The game stays silent.", error.what());
  }
}
Audio::~Audio() = default;

void Audio::RecordTo(const std::string& path) {
  // These numbers belong to the old device. Set to -1, the voices are started afresh on the new
  // one at the next Update, from where their clocks stand. If the new device cannot be made, the
  // pointer stays null and the game is silent.
  for (Voice& voice : _in->voices) voice.device = -1;
  _in->device.reset();
  _in->device = std::make_unique<SoundDevice>(path);
  _in->listing = std::ofstream(path + ".txt");
  _in->recorded = _in->nextLine = 0;
}

bool Audio::IsSilent() const { return !_in->device; }
int Audio::PlayingCount() const { return int(_in->voices.size()); }

void Audio::DropUnused() {
  if (_in->device) _in->device->DropUnused();
}

// The speed of 0 also breaks off a fade that is under way.
void Audio::SetVolume(const MixerGroup& group, float volume) { _in->levels[&group] = {volume, volume, 0}; }
float Audio::Volume(const MixerGroup& group) const {
  auto found = _in->levels.find(&group);
  return found == _in->levels.end() ? 1 : found->second.volume;
}
// Sets out from the present level, even in the middle of another fade; a group not touched before
// starts at 1. From 1 to 0 in 2 seconds gives a speed of 0.5 a second. The first line also keeps a
// time of 0 out of the division.
void Audio::Fade(const MixerGroup& group, float to, float seconds) {
  if (seconds <= 0) return SetVolume(group, to);
  Level& level = _in->levels[&group];
  level.to = to;
  level.speed = std::fabs(to - level.volume) / seconds;
}
void Audio::SetPitch(const MixerGroup& group, float pitch) { _in->pitches[&group] = pitch; }
void Audio::SetMasterVolume(float volume) { _in->masterVolume = volume; }
float Audio::MasterVolume() const { return _in->masterVolume; }
void Audio::SetPaused(bool paused) { _in->paused = paused; }

void Audio::Play(const AudioClip* clip, float volume, const MixerGroup* group, float pitch) {
  if (!clip) return;
  Voice& voice = _in->Start(clip);
  voice.volume = volume;
  voice.group = group;
  voice.pitch = pitch;
}
void Audio::PlayAt(const AudioClip* clip, Vec3 position, float volume, const MixerGroup* group) {
  if (!clip) return;
  Voice& voice = _in->Start(clip);
  voice.volume = volume;
  voice.group = group;
  voice.placed = true;
  voice.position = position;
}

void Audio::Prepare(const AudioClip* clip) {
  if (!clip || !_in->device) return;
  // Start picks the variant by chance, so each of them has to be ready.
  for (int variant = 0; variant < clip->Recipe()->variants; ++variant) _in->device->Prepare(*clip, variant);
}

// --- each frame --------------------------------------------------------------------------------------------

bool Audio::Inside::Advance(Voice& voice, float delta) {
  if (voice.held) return true;
  float pitch = PitchOf(voice);
  // A negative pitch counts as 0: a voice can stand still but not run backwards.
  voice.time += delta * std::max(pitch, 0.0f);
  float length = voice.clip->Length();
  if (voice.time < length) return true;
  if (!voice.loop) return false;
  // Keeps what ran past the end, so the loop holds its beat: with a length of 0.5, a time of 0.52
  // becomes 0.02.
  voice.time = std::fmod(voice.time, length);
  return true;
}

void Audio::Inside::Shape(Voice& voice, float delta) {
  // The source is read anew here, so changes to its volume, group or distances are heard in the
  // same frame. A voice without one is either wholly in space or not at all.
  const AudioSource* source = voice.source.Get();
  float blend = source ? source->spatialBlend : voice.placed ? 1.0f : 0.0f;
  float least = source ? source->minDistance : 2, most = source ? source->maxDistance : 60;
  float gain = voice.volume * VolumeOf(source ? source->group : voice.group);
  float pitch = PitchOf(voice);
  if (source) gain *= source->mute ? 0 : source->volume;
  voice.shape.direction = {};
  voice.shape.clearness = 1;
  const Camera* camera = Camera::Main();
  // With neither a listener nor a camera there is no place to hear from, and a placed sound plays
  // as a plain one, at its full gain.
  if (blend > 0 && (!listeners.empty() || camera)) {
    const Node& ears = listeners.empty() ? camera->GetNode() : listeners.back()->GetNode();
    Vec3 at = source ? source->GetNode().Position() : voice.position;
    // Turned into the ears' own frame, so that the direction follows the way they face; the length
    // stays the distance in the world.
    Vec3 way = ears.Rotation().Inverse() * (at - ears.Position());
    float distance = way.Length();
    // Half as loud at twice the distance, and gone at the farthest.
    float near = least / std::max(distance, least),
          fade = Clamp01((most - distance) / std::max(most - least, 0.01f));
    // With 2 and 60 metres, a sound 4 metres away has near 0.5 and a fade still above one half, so
    // its factor is 0.5. From 31 metres on, the doubled fade drops below 1 and pulls the gain down
    // to 0 at 60.
    gain *= LerpUnclamped(1, near * std::min(1.0f, fade * 2), blend);
    constexpr float kDullBy = 40;  // metres: the high tones have half their strength left
    voice.shape.clearness = std::exp2(-blend * std::max(distance - least, 0.0f) / kDullBy);
    // Close by it comes from all around, so that nothing jumps from ear to ear.
    voice.shape.direction = way.Normalized() * (blend * Clamp01(distance / std::max(least, 0.5f)));
    // The first frame has no earlier distance, and a paused one has a delta of 0, so neither gives
    // a speed. Coming nearer at 34 metres a second at level 1 raises the pitch by 340 / 306, about
    // 1.11. The clamp tames the leap of a node that is moved in one go. The voice's clock goes by
    // PitchOf and leaves this shift out.
    if (source && source->dopplerLevel > 0 && voice.distance >= 0 && delta > 0) {
      float approach = Clamp((voice.distance - distance) / delta, -100.0f, 100.0f);
      pitch *= 340 / (340 - approach * source->dopplerLevel);
    }
    voice.distance = distance;
  }
  voice.shape.gain = Clamp(gain, 0.0f, 1.0f);
  voice.shape.pitch = pitch;
}

// Reads the shape, so Shape must have run in this frame. A mute voice gives back its device voice
// in Sound while it stays in the list.
bool Audio::Inside::IsMute(const Voice& voice) const {
  return voice.held || paused || voice.isDouble || voice.shape.pitch <= 0 || voice.shape.gain <= 0.0005f;
}

// The same wave twice at once is no richer, only twice as loud: four wheels that land together, or a row of cars that
// blow up. The loudest is heard for all.
void Audio::Inside::SkipDoubles(const std::vector<Voice*>& byLoudness) const {
  constexpr float kTogether = 0.05f, kAsLoud = 0.7f;  // seconds; share
  for (size_t i = 0; i < byLoudness.size(); ++i) {
    Voice& voice = *byLoudness[i];
    // Judged just before a voice would get its device voice, as one already heard must not be cut.
    // The mark is not taken back: a double stays mute to its end. Loops are left out, for they
    // would be mute without end.
    if (voice.device >= 0 || voice.loop || IsMute(voice)) continue;
    for (size_t k = 0; k < byLoudness.size() && !voice.isDouble; ++k) {
      const Voice& other = *byLoudness[k];
      if (k == i || other.clip != voice.clip || std::fabs(other.time - voice.time) >= kTogether) continue;
      const bool isHeard = other.device >= 0 && other.shape.gain >= voice.shape.gain * kAsLoud;
      // Of four equal copies the first has nobody before it and stays; the others find it and fall
      // silent. One that is already heard at 0.3 also covers a newcomer at 0.4, since 0.3 is above
      // 0.4 * 0.7. The other must not be mute itself, or copies could silence each other and none
      // would be heard.
      voice.isDouble = (k < i || isHeard) && !IsMute(other);
    }
  }
}

// A crash amid sirens and explosions would reach the end of the scale: everything is a little quieter for a moment then.
void Audio::Inside::MakeRoom(float delta) {
  constexpr float kRoom = 0.95f, kRecovery = 0.5f;  // about a single sound at full scale; share a second
  float power = 0;
  for (const Voice& voice : voices) {
    if (IsMute(voice)) continue;
    const float left = voice.loop ? 1 : 1 - voice.time / voice.clip->Length();  // most begin with a bang
    const float strength = voice.shape.gain * voice.clip->Recipe()->level * left;
    power += strength * strength;
  }
  // Two fresh sounds of strength 0.95 make a root of about 1.34, so the room falls to about 0.71
  // at once, then climbs back by 0.5 a second. The inner maximum keeps the quotient from going
  // above 1.
  room = std::min(MoveTowards(room, 1, kRecovery * delta), kRoom / std::max(std::sqrt(power), kRoom));
  device->SetVolume(room);
}

// The loudest ones get the device's voices; the others go on unheard.
void Audio::Inside::Sound(float delta) {
  std::vector<Voice*> byLoudness;
  for (Voice& voice : voices) byLoudness.push_back(&voice);
  // Stable, so that equally loud voices keep the order they began in and do not swap device voices
  // from frame to frame.
  std::stable_sort(byLoudness.begin(), byLoudness.end(),
                   [](Voice* a, Voice* b) { return a->shape.gain > b->shape.gain; });
  // Before MakeRoom, so that doubles, being mute, take no part in the power.
  SkipDoubles(byLoudness);
  MakeRoom(delta);
  size_t most = SoundDevice::kVoices;
  // A first pass gives voices back, a second hands them out; in a single pass a loud newcomer
  // could find the device still full of quieter ones.
  for (size_t i = 0; i < byLoudness.size(); ++i) {
    Voice& voice = *byLoudness[i];
    bool silent = i >= most || IsMute(voice);
    if (voice.device >= 0 && silent) {
      device->Stop(voice.device);
      voice.device = -1;
    } else if (voice.device >= 0) {
      device->Change(voice.device, voice.shape);
    }
  }
  for (size_t i = 0; i < std::min(byLoudness.size(), most); ++i) {
    Voice& voice = *byLoudness[i];
    if (voice.device >= 0 || IsMute(voice)) continue;
    // A short sound that had to be made first begins at its beginning, a little late.
    float time = voice.time < 0.15f ? 0 : voice.time;
    // A negative answer leaves the voice as it was, to be tried again in the next frame. On
    // success the clock is set to where the device began, so a voice at 0.1 goes back to 0 and its
    // end is not cut off.
    voice.device = device->Start(*voice.clip, voice.variant, time, voice.loop, voice.shape);
    if (voice.device >= 0) voice.time = time;
  }
}

// Each voice as it begins, and all of them ten times a second; then writes what sounds until the next frame.
void Audio::Inside::Record(double seconds) {
  const bool isTime = recorded >= nextLine;
  if (isTime) nextLine = recorded + 0.1;
  for (Voice& voice : voices) {
    if (voice.device >= 0 && (isTime || !std::exchange(voice.isListed, true))) {
      listing << fmt::format("{:.1f}\t{}\t{:.4f}\t{:.2f}\n", recorded, voice.clip->Key(), voice.shape.gain,
                             voice.shape.pitch);
    }
  }
  recorded += seconds;
  device->Record(seconds);
}

void Audio::Update() {
  float delta = TheClock().UnscaledDeltaTime();
  // Before the delta is set to 0, so fades go on while the game is paused.
  for (auto& [group, level] : _in->levels) level.Move(delta);
  if (_in->paused) delta = 0;
  for (Voice& voice : _in->voices) {
    // Not empty, yet leading nowhere: the source has been destroyed. Its voices are cut at once
    // and not left to play out.
    bool orphaned = !voice.source.IsEmpty() && !voice.source;
    voice.isOver = orphaned || !_in->Advance(voice, delta);
    // The device is a little behind: it plays the last bit by itself.
    if (voice.isOver && !orphaned && voice.device >= 0) _in->device->LetEnd(std::exchange(voice.device, -1));
  }
  _in->Stop([](Voice& voice) { return voice.isOver; });
  if (!_in->device) return;
  for (Voice& voice : _in->voices) _in->Shape(voice, delta);
  _in->Sound(delta);
  // Takes the full time of the frame even when paused, so the recording stays as long as the run,
  // with silence in it.
  if (_in->listing.is_open()) _in->Record(TheClock().UnscaledDeltaTime());
}

// --- sources -----------------------------------------------------------------------------------------------

void AudioSource::Play() {
  if (!clip || !IsActive()) return;
  auto& in = *TheAudio()._in;
  // Playing again starts over: the old main voice goes, while the one-shots sound on.
  in.Stop([&](Voice& voice) { return voice.isMain && voice.source == this; });
  Voice& voice = in.Start(clip);
  voice.source = this;
  voice.isMain = true;
  voice.loop = loop;
}
void AudioSource::PlayOneShot(const AudioClip* sound, float volumeScale) {
  if (!sound || !IsActive()) return;
  Voice& voice = TheAudio()._in->Start(sound);
  voice.source = this;
  voice.volume = volumeScale;
}
void AudioSource::Stop() {
  TheAudio()._in->Stop([&](Voice& voice) { return voice.source == this; });
}
void AudioSource::Pause() {
  for (Voice& voice : TheAudio()._in->voices) {
    if (voice.source == this) voice.held = true;
  }
}
void AudioSource::UnPause() {
  for (Voice& voice : TheAudio()._in->voices) {
    if (voice.source == this) voice.held = false;
  }
}
bool AudioSource::IsPlaying() const {
  auto& voices = TheAudio()._in->voices;
  // A voice held by a group's pitch of 0 or by the pause of the whole game still counts as
  // playing; one held by Pause does not.
  return std::any_of(voices.begin(), voices.end(),
                     [&](Voice& voice) { return voice.source == this && !voice.held; });
}
float AudioSource::Time() const {
  for (Voice& voice : TheAudio()._in->voices) {
    if (voice.isMain && voice.source == this) return voice.time;
  }
  return 0;
}
void AudioSource::SetTime(float seconds) {
  auto& in = *TheAudio()._in;
  for (Voice& voice : in.voices) {
    if (!voice.isMain || !(voice.source == this)) continue;
    voice.time = Clamp(seconds, 0.0f, voice.clip->Length());
    // The device is still at the old place. Without a number, the voice is started again at the
    // new time by the next Update.
    if (voice.device >= 0) in.device->Stop(std::exchange(voice.device, -1));
  }
}
void AudioSource::OnEnabled() {
  if (playOnEnabled) Play();
}
void AudioSource::OnDisabled() { Stop(); }

// Kept in the order of enabling. When the last one goes, the one enabled before it is heard with
// again.
void AudioListener::OnEnabled() { TheAudio()._in->listeners.push_back(this); }
void AudioListener::OnDisabled() { std::erase(TheAudio()._in->listeners, this); }

}  // namespace engine
