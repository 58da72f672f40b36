#pragma once
// A sound. There are no sound files: each is made from a short recipe in content/sounds/
// (engine/audio/synth.h), on another thread, the first time somebody plays it.

#include <memory>
#include <vector>

#include "engine/content/asset.h"

namespace engine {

struct SoundRecipe;

class AudioClip : public Asset {
 public:
  AudioClip();
  ~AudioClip() override;
  void Fields(Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
  float Length() const;  // seconds; known without making the sound
  const std::shared_ptr<const SoundRecipe>& Recipe() const { return _recipe; }

 private:
  std::shared_ptr<const SoundRecipe> _recipe;
};

}  // namespace engine
