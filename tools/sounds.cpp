// Makes every sound by its recipe and measures it, for those who can't hear it or want it in a file.
//
//   sounds FOLDER [WORD ...]        all of them, or those with such a word in their key
//
// Leaves a .wav file for each variant (sox draws it: sox x.wav -n spectrogram) and prints a line for each sound.

#include <fmt/core.h>

#include <algorithm>
#include <cmath>
#include <complex>
#include <filesystem>

#include "engine/audio/clip.h"
#include "engine/audio/synth.h"
#include "engine/audio/wav_file.h"
#include "engine/content/content.h"
#include "engine/testing/test_engine.h"

namespace {

using Samples = std::vector<float>;

float Decibels(double value) { return float(20 * std::log10(std::max(value, 1e-6))); }

double Rms(const Samples& samples, size_t first, size_t count) {
  double power = 0;
  for (size_t i = first; i < first + count; ++i) power += double(samples[i]) * samples[i];
  return count > 0 ? std::sqrt(power / double(count)) : 0;
}

// Hz, from the differences of neighbours: high when a sound is sharp or hisses.
double Brightness(const Samples& samples) {
  double steps = 0, power = 1e-12;
  for (size_t i = 1; i < samples.size(); ++i) {
    steps += std::pow(samples[i] - samples[i - 1], 2);
    power += double(samples[i]) * samples[i];
  }
  return std::asin(std::min(std::sqrt(steps / power) / 2, 1.0)) / engine::kPi * engine::kSoundRate;
}

void Measure(const std::string& key, const engine::SoundRecipe& recipe, const Samples& samples) {
  const size_t window = engine::kSoundRate / 100;
  double loudest = 0;
  size_t peak = 0, end = 0;
  for (size_t at = 0; at + window <= samples.size(); at += window) {
    double loud = Rms(samples, at, window);
    if (loud > loudest) loudest = loud, peak = at;
  }
  for (size_t at = 0; at + window <= samples.size(); at += window) {
    if (Rms(samples, at, window) > loudest * 0.03) end = at + window;
  }
  fmt::print("{:<34} {} {:7.2f} s  {:6.2f} s  {:6.0f} ms  {:6.1f} dB  {:6.1f} dB  {:6.0f} Hz\n", key,
             recipe.loops ? "loop" : "once", double(samples.size()) / engine::kSoundRate,
             double(end) / engine::kSoundRate, double(peak) * 1000 / engine::kSoundRate, Decibels(loudest),
             Decibels(Rms(samples, 0, samples.size())), Brightness(samples));
}

}  // namespace

int main(int count, char** words) {
  if (count < 2) {
    fmt::print(stderr, "sounds FOLDER [WORD ...]\n");
    return 1;
  }
  const std::filesystem::path folder = words[1];
  std::filesystem::create_directories(folder);
  engine::test::TestEngine engine;
  auto clips = engine::TheContent().FindAll<engine::AudioClip>();
  std::ranges::sort(clips, {}, [](auto* clip) { return clip->Key(); });
  fmt::print("{:<34} {:<4} {:>9}  {:>8}  {:>9}  {:>9}  {:>9}  {:>9}\n", "", "", "length", "heard", "peak at",
             "loudest", "mean", "bright");
  for (const engine::AudioClip* clip : clips) {
    auto isMeant = [&](const char* word) { return clip->Key().find(word) != std::string::npos; };
    if (count > 2 && std::none_of(words + 2, words + count, isMeant)) continue;
    std::string name = clip->Key();
    std::ranges::replace(name, '/', '-');
    std::ranges::replace(name, ' ', '_');
    for (int variant = 0; variant < clip->Recipe()->variants; ++variant) {
      const Samples samples = engine::MakeSound(*clip->Recipe(), variant);
      engine::WavFile((folder / fmt::format("{}.{}.wav", name, variant)).string(), 1).Write(samples);
      if (variant == 0) Measure(clip->Key(), *clip->Recipe(), samples);
    }
  }
  return 0;
}
