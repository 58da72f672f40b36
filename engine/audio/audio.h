#pragma once
// Sound: sources and a listener on nodes, mixed in groups.
//
//   AudioSource& steps = node.AddComponent<AudioSource>();
//   steps.group = TheContent().Find<MixerGroup>("mixer/effects");
//   steps.PlayOneShot(clip, 0.5f);
//   TheAudio().Play(click);                                   // a plain sound from nowhere
//   TheAudio().Fade(*ambience, 0, 2);                         // a whole group, over two seconds
//
// Without a sound device (and in tests) everything runs as if it sounded: a clip plays for its length.

#include <memory>
#include <string>
#include <vector>

#include "engine/audio/clip.h"
#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace engine {

class Application;
class AudioSource;
struct EngineOptions;

// A group of sounds with a volume of its own, inside another group or at the top.
class MixerGroup : public Asset {
 public:
  MixerGroup* parent = nullptr;
  float volume = 1;  // as the designer mixed it; Audio::SetVolume lies on top
  void Fields(Archive& a) override;
};

class Audio {
 public:
  Audio(const EngineOptions& options, Application& application);
  ~Audio();
  bool IsSilent() const;  // no device
  int PlayingCount() const;
  // From now on all that sounds goes into this .wav file instead, in the game's time; the .txt file beside it tells
  // ten times a second who sounds, how loud and how high. IoError when it cannot be written.
  void RecordTo(const std::string& path);

  // Of a group, 0 to 1, on top of the designer's; remembered for the run.
  void SetVolume(const MixerGroup& group, float volume);
  float Volume(const MixerGroup& group) const;
  void Fade(const MixerGroup& group, float to, float seconds);  // in real time
  void SetPitch(const MixerGroup& group, float pitch);          // 0 holds all that plays in it
  void SetMasterVolume(float volume);
  float MasterVolume() const;
  void SetPaused(bool paused);  // the game lies in the background

  // Sounds once, from nowhere, over whatever plays.
  void Play(const AudioClip* clip, float volume = 1, const MixerGroup* group = nullptr, float pitch = 1);
  // At a place of the world, heard up to 60 m away.
  void PlayAt(const AudioClip* clip, Vec3 position, float volume = 1, const MixerGroup* group = nullptr);

  // Makes a long sound ahead of time, so that it begins at once when it is played.
  void Prepare(const AudioClip* clip);

  // Frees the memory of all that nobody hears now.
  void DropUnused();

  void Update();  // for the frame loop

  struct Inside;

 private:
  friend class AudioSource;
  friend class AudioListener;
  std::unique_ptr<Inside> _in;
};

class AudioSource : public Component {
 public:
  AudioSource() = default;
  explicit AudioSource(const AudioClip* clip, bool loop = false) : clip(clip), loop(loop) {}

  // May be changed while it plays; clip and loop count from the next Play.
  const AudioClip* clip = nullptr;
  const MixerGroup* group = nullptr;
  float volume = 1, pitch = 1;
  bool loop = false, mute = false;
  bool playOnEnabled = false;
  float spatialBlend = 0;                   // 0: heard the same everywhere, 1: comes from the node's place
  float minDistance = 2, maxDistance = 60;  // metres: full volume up to the first, silent from the second
  float dopplerLevel = 0;                   // 1: as in nature

  void Play();
  void Stop();  // also what PlayOneShot has started
  void Pause();
  void UnPause();
  bool IsPlaying() const;
  void PlayOneShot(const AudioClip* sound, float volumeScale = 1);  // over what already plays
  float Time() const;                                               // seconds into the clip
  void SetTime(float seconds);

  void OnEnabled() override;
  void OnDisabled() override;  // falls silent
};

// The ears: the one enabled last, or else the main camera.
class AudioListener : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace engine
