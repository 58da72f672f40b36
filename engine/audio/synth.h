#pragma once
// Makes sounds from recipes. A recipe is a few layers (an oscillator or noise, shaped by curves and filters),
// mixed, given a room, and brought to its level. Curves are a number or a list of [second, value].

#include <cstdint>
#include <string>
#include <vector>

#include "engine/anim/curve.h"

namespace engine {

class Archive;

struct SoundFilter {
  std::string kind = "low";  // "low", "high", "band": what it lets through
  Curve hz = Curve::Constant(1000);
  float q = 0.7f;  // how narrow; above 1 it rings
  void Fields(Archive& a);
};

struct SoundLayer {
  // "sine", "triangle", "saw", "square", "noise", "pink" (softer), "brown" (deep), "dust" (single grains, so
  // many a second as the pitch says), "voice" (a throat)
  std::string wave = "sine";
  Curve pitch = Curve::Constant(440);  // Hz
  Curve gain = Curve::Constant(1);     // as loud as the others at the same value
  float start = 0, length = 0;         // seconds; 0: until the gain ends, or the sound
  float vibrato = 0, vibratoHz = 6;    // share of the pitch
  float swell = 0, swellHz = 0.2f;     // share by which it comes and goes, never quite the same
  float wobble = 0;                    // frequency modulation: depth as a multiple of the pitch
  float wobbleRatio = 2;               // and its own pitch as a multiple
  float drive = 0;                     // 0 to 1: warm to rough
  std::vector<float> notes;            // semitones above the pitch, played one after the other; 99 is a pause
  float step = 0.1f;                   // seconds from note to note, or from one repetition to the next
  int times = 1;                       // repetitions
  float fade = 1;                      // loudness from one to the next
  int scattered = 0;                   // so many, each at a moment of its own
  float spread = 0;                    // share by which each one differs in pitch, loudness and time
  std::vector<SoundFilter> filters;
  void Fields(Archive& a);
};

struct SoundRecipe {
  float length = 0;    // seconds; 0: until the last layer ends
  float level = 0.7f;  // of the highest peak
  bool loops = false;  // its end flows into its beginning
  int variants = 1;
  float room = 0;  // 0 to 1: echo of a place
  float roomSize = 0.4f;
  std::vector<SoundLayer> layers;
  void Fields(Archive& a);
  float Length() const;
};

constexpr int kSoundRate = 44100;
constexpr float kLongestSound = 180;  // seconds

// Samples from -1 to 1; the same for the same variant.
std::vector<float> MakeSound(const SoundRecipe& recipe, int variant);

}  // namespace engine
