#pragma once
// The sound device: so many voices as it can play at once. For audio.cpp only.

#include <memory>
#include <string>

#include "engine/math/vec.h"

namespace engine {

class AudioClip;

class SoundDevice {
 public:
  static constexpr int kVoices = 48;
  // IoError when there is none. With a recording it plays into that .wav file, and nobody hears it.
  explicit SoundDevice(const std::string& recording);
  ~SoundDevice();

  struct Shape {
    float gain, pitch;
    Vec3 direction;       // from the listener: right, up, forward; zero: from everywhere
    float clearness = 1;  // how much is left of its highest tones
  };
  // The number of a voice that plays, -1 when all are taken or the sound isn't ready yet. `time`: where it
  // begins.
  int Start(const AudioClip& clip, int variant, float time, bool loop, const Shape& shape);
  // Has the sound made on another thread, unless that has been asked for before. True once it is ready.
  bool Prepare(const AudioClip& clip, int variant);
  void Change(int voice, const Shape& shape);
  void Stop(int voice);
  void SetVolume(float share);  // of everything
  void LetEnd(int voice);       // the voice is free again once its sound is over
  void DropUnused();            // sounds that no voice plays; they are made again when somebody does
  void Record(double seconds);  // only with a recording: what sounds in the next so many seconds

 private:
  struct Inside;
  std::shared_ptr<Inside> _in;  // shared with the threads that make sounds
};

}  // namespace engine
