/*
 * Plays clips through OpenAL, to the ears or, through a loopback device, into a .wav file. Prepare
 * has the samples of a clip's variant made and keeps them in an OpenAL buffer; Start attaches that
 * buffer to a free source, whose index is the voice number that Change, LetEnd and Stop take. The
 * state lives in Inside, which the jobs that make sounds hold only weakly. With a recording, sound
 * moves on only when Record is called.
 */
#include "engine/audio/device.h"

#include <AL/al.h>
#include <AL/alc.h>
#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>
#include <AL/efx.h>

#include <cmath>
#include <map>
#include <tuple>
#include <vector>

#include "engine/async/scheduler.h"
#include "engine/audio/clip.h"
#include "engine/audio/synth.h"
#include "engine/audio/wav_file.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"

namespace engine {

struct SoundDevice::Inside {
  ALCdevice* device = nullptr;
  ALCcontext* context = nullptr;
  struct Buffer {
    ALuint name = 0;
    bool isReady = false;
  };
  // By a clip's life and its variant. Not by its ObjectId, or a run that sounds would be another one than a silent one.
  using Key = std::tuple<uint32_t, uint32_t, int>;
  static Key KeyOf(const AudioClip& clip, int variant) {
    const Life life = clip.Life();
    return {life.slot, life.generation, variant};
  }
  std::map<Key, Buffer> buffers;
  std::vector<ALuint> sources;
  // One for each source, at the same index. An Ending voice may still be heard; it becomes Free
  // when Start finds that its source has stopped.
  enum class Use { Free, Taken, Ending };
  std::vector<Use> uses;
  ALuint airFilter = 0;  // takes away what the air does; 0: the device has none
  std::unique_ptr<WavFile> recording;
  double owed = 0;  // samples of the recording that don't fill one yet

  void Fill(Buffer& buffer, const std::vector<int16_t>& samples) {
    alGenBuffers(1, &buffer.name);
    alBufferData(buffer.name, AL_FORMAT_MONO16, samples.data(), ALsizei(samples.size() * 2), kSoundRate);
    buffer.isReady = true;
  }
};

namespace {

std::vector<int16_t> MakeSamples(const SoundRecipe& recipe, int variant) {
  std::vector<float> made = MakeSound(recipe, variant);
  std::vector<int16_t> samples(made.size());
  // Master leaves no peak above 0.95, so this stays within 16 bits.
  for (size_t i = 0; i < made.size(); ++i) samples[i] = int16_t(std::lround(made[i] * 32767));
  return samples;
}

}  // namespace

SoundDevice::SoundDevice(const std::string& recording) : _in(std::make_shared<Inside>()) {
  // Either way a loud moment is turned down, not cut.
  constexpr ALCint kToFile[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                                ALC_FLOAT_SOFT,           ALC_FREQUENCY,   kSoundRate,
                                ALC_OUTPUT_LIMITER_SOFT,  ALC_TRUE,        0};
  constexpr ALCint kToEars[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
  if (!recording.empty()) _in->recording = std::make_unique<WavFile>(recording, 2);
  // A loopback device has no output and no clock of its own: it renders when Record asks for
  // samples.
  _in->device = _in->recording ? alcLoopbackOpenDeviceSOFT(nullptr) : alcOpenDevice(nullptr);
  if (!_in->device) throw IoError("There is no sound device.");
  _in->context = alcCreateContext(_in->device, _in->recording ? kToFile : kToEars);
  if (!_in->context || !alcMakeContextCurrent(_in->context)) {
    alcCloseDevice(_in->device);
    throw IoError("The sound device cannot be used.");
  }
  // From here on OpenAL calls need the current context, so none may move above
  // alcMakeContextCurrent.
  SetVolume(1);
  alDistanceModel(AL_NONE);  // loudness by distance is ours
  if (alcIsExtensionPresent(_in->device, "ALC_EXT_EFX")) {
    alGenFilters(1, &_in->airFilter);
    alFilteri(_in->airFilter, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
  }
  for (int i = 0; i < kVoices; ++i) {
    ALuint source = 0;
    alGenSources(1, &source);
    // A device may give fewer sources than kVoices; the voices are then those it gave.
    if (alGetError() != AL_NO_ERROR) break;
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
    _in->sources.push_back(source);
  }
  _in->uses.resize(_in->sources.size());
}

// Sources go first, since OpenAL doesn't delete a buffer that is still attached to one. The
// context goes after everything that was made in it.
SoundDevice::~SoundDevice() {
  alDeleteSources(ALsizei(_in->sources.size()), _in->sources.data());
  if (_in->airFilter) alDeleteFilters(1, &_in->airFilter);
  for (auto& [key, buffer] : _in->buffers) {
    if (buffer.name) alDeleteBuffers(1, &buffer.name);
  }
  alcMakeContextCurrent(nullptr);
  alcDestroyContext(_in->context);
  alcCloseDevice(_in->device);
}

// The entry in the map also notes that the sound has been asked for. It is added at once, not
// ready, so later calls find it and start no second job.
bool SoundDevice::Prepare(const AudioClip& clip, int variant) {
  const Inside::Key key = Inside::KeyOf(clip, variant);
  auto [place, isNew] = _in->buffers.try_emplace(key);
  if (isNew) {
    if (_in->recording) {  // the game's time may run faster than a worker
      _in->Fill(place->second, MakeSamples(*clip.Recipe(), variant));
      return true;
    }
    // Weak, so that samples that arrive after the device is gone are dropped. The recipe is held
    // by a shared pointer of its own and stays whole even if the clip loads another meanwhile.
    std::weak_ptr<Inside> weak = _in;
    Scheduler& scheduler = Scheduler::Current();
    scheduler.OnWorker([weak, key, variant, recipe = clip.Recipe(), &scheduler] {
      scheduler.Post([weak, key, samples = MakeSamples(*recipe, variant)] {
        if (auto in = weak.lock()) in->Fill(in->buffers[key], samples);
      });
    });
  }
  return place->second.isReady;
}

int SoundDevice::Start(const AudioClip& clip, int variant, float time, bool loop, const Shape& shape) {
  if (!Prepare(clip, variant)) return -1;
  const Inside::Buffer& buffer = _in->buffers[Inside::KeyOf(clip, variant)];
  for (size_t i = 0; i < _in->sources.size(); ++i) {
    ALuint source = _in->sources[i];
    if (_in->uses[i] == Inside::Use::Ending) {
      ALint state = 0;
      alGetSourcei(source, AL_SOURCE_STATE, &state);
      // Stop marks the voice Free, so the next line can already take it.
      if (state != AL_PLAYING) Stop(int(i));
    }
    if (_in->uses[i] != Inside::Use::Free) continue;
    _in->uses[i] = Inside::Use::Taken;
    alSourcei(source, AL_BUFFER, ALint(buffer.name));
    alSourcei(source, AL_LOOPING, loop);
    Change(int(i), shape);
    // Comes after the buffer, within which the offset counts, and before the play, which then
    // begins there.
    alSourcef(source, AL_SEC_OFFSET, time);
    alSourcePlay(source);
    return int(i);
  }
  return -1;
}

void SoundDevice::Change(int voice, const Shape& shape) {
  ALuint source = _in->sources[size_t(voice)];
  alSourcef(source, AL_GAIN, shape.gain);
  alSourcef(source, AL_PITCH, Clamp(shape.pitch, 0.05f, 8.0f));
  // OpenAL's listener looks along negative z, while direction.z points forward.
  alSource3f(source, AL_POSITION, shape.direction.x, shape.direction.y, -shape.direction.z);
  if (!_in->airFilter) return;
  // One filter serves all voices, so it is set for this one just before it is attached.
  alFilterf(_in->airFilter, AL_LOWPASS_GAINHF, shape.clearness);
  alSourcei(source, AL_DIRECT_FILTER, ALint(_in->airFilter));  // takes over what it is now
}

void SoundDevice::Stop(int voice) {
  ALuint source = _in->sources[size_t(voice)];
  alSourceStop(source);
  // Detached, or OpenAL would refuse to delete the buffer later in DropUnused.
  alSourcei(source, AL_BUFFER, 0);
  _in->uses[size_t(voice)] = Inside::Use::Free;
}
// Asks each voice that isn't Free for its buffer and keeps those. Entries that aren't ready stay
// too: their samples are still on the way, and without the entry Prepare would start a second job.
void SoundDevice::DropUnused() {
  std::vector<ALint> played;
  for (size_t i = 0; i < _in->sources.size(); ++i) {
    if (_in->uses[i] != Inside::Use::Free) alGetSourcei(_in->sources[i], AL_BUFFER, &played.emplace_back());
  }
  std::erase_if(_in->buffers, [&](auto& entry) {
    const Inside::Buffer& buffer = entry.second;
    if (!buffer.isReady || std::ranges::count(played, ALint(buffer.name))) return false;
    alDeleteBuffers(1, &buffer.name);
    return true;
  });
}
void SoundDevice::LetEnd(int voice) { _in->uses[size_t(voice)] = Inside::Use::Ending; }
void SoundDevice::SetVolume(float share) {
  constexpr float kHeadroom = 0.7f;  // room for many sounds at once
  alListenerf(AL_GAIN, kHeadroom * share);
}
// Renders whole stereo frames and carries the fraction over to the next call. With 1/64 s a call,
// 689.0625 frames are due: 689 are written and 0.0625 stays owed, until the sixteenth call writes
// 690. Without this the recording would slowly fall behind the game.
void SoundDevice::Record(double seconds) {
  _in->owed += seconds * kSoundRate;
  std::vector<float> samples(size_t(_in->owed) * 2);
  _in->owed -= double(samples.size() / 2);
  alcRenderSamplesSOFT(_in->device, samples.data(), ALCsizei(samples.size() / 2));
  _in->recording->Write(samples);
}

}  // namespace engine
