#pragma once
// What is heard of a pet: steps, wings and strokes by the marks of its motions, the rest by whoever asks. One that can
// be ridden is silent while nobody does.

#include <vector>

#include "engine/content/asset.h"
#include "engine/scene/component.h"

namespace engine {
class AudioClip;
class AudioSource;
}  // namespace engine

namespace pets {

class PetMount;

class PetSoundsSettings : public engine::Asset {
 public:
  struct SoundGroup {
    std::vector<engine::AudioClip*> clips;
    float volume = 1;       // 0 to 1
    float pitchSpread = 0;  // how far the pitch may differ from 1
    void Fields(engine::Archive& a);
  };
  SoundGroup steps, flaps, swimStrokes, breath, splash, landing;
  SoundGroup call, bite, hurt, hungry, joy, dig;
  void Fields(engine::Archive& a) override;
};

class PetSounds : public engine::Component {
 public:
  PetSounds(engine::AudioSource& source, const PetSoundsSettings& settings)
      : source(source), _settings(settings) {}

  void PetStep() { Play(_settings.steps); }
  void PetFlap() { Play(_settings.flaps); }
  void PetSwimStroke() { Play(_settings.swimStrokes); }
  void PlayBreath() { Play(_settings.breath); }
  void PlaySplash() { Play(_settings.splash); }
  void PlayLanding() { Play(_settings.landing); }
  void Play(const PetSoundsSettings::SoundGroup& group);
  bool IsHeard() const;

  void OnCreated() override;

 private:
  void OnMark(std::string_view mark, float weight);

  engine::AudioSource& source;
  const PetSoundsSettings& _settings;
  engine::Ref<PetMount> _mount;
};

}  // namespace pets
