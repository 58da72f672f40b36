/*
 * Keeps a sound as nothing but its recipe, handed out as a shared constant; loading puts a new
 * recipe in its place and leaves the old one untouched.
 */
#include "engine/audio/clip.h"

#include "engine/audio/synth.h"
#include "engine/data/archive.h"

namespace engine {

AudioClip::AudioClip() : _recipe(std::make_shared<SoundRecipe>()) {}
AudioClip::~AudioClip() = default;

void AudioClip::Fields(Archive& a) {
  // Changed in a copy, because a worker may still be reading the old one.
  auto recipe = std::make_shared<SoundRecipe>(*_recipe);
  recipe->Fields(a);
  _recipe = recipe;
}
void AudioClip::Check(const std::function<void(std::string)>& report) const {
  if (_recipe->layers.empty()) report("has no layers: it would be silent");
  if (Length() >= kLongestSound) report("its layers go on for more than three minutes");
}
float AudioClip::Length() const { return _recipe->Length(); }

ENGINE_ASSET(AudioClip);

}  // namespace engine
