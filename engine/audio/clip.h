#pragma once
// A sound. There are no sound files: each is made from a short recipe in content/sounds/, the first time somebody
// needs it.

#include <memory>
#include <string>
#include <vector>

#include "engine/content/asset.h"

namespace engine {

// Mono samples from -1 to 1.
struct Sound {
  static constexpr int kRate = 44100;
  std::vector<float> samples;
  float Length() const { return float(samples.size()) / kRate; }
};

struct SoundRecipe;

class AudioClip : public Asset {
 public:
  AudioClip();
  ~AudioClip() override;
  void Fields(Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
  float Length() const;  // seconds; known without making the sound
  const Sound& GetSound() const;
  // Recipes with variants sound a little different each time; 0 is the plain one.
  int VariantCount() const;
  const Sound& GetSound(int variant) const;

 private:
  std::unique_ptr<SoundRecipe> _recipe;
  mutable std::vector<std::unique_ptr<Sound>> _sounds;
};

}  // namespace engine
