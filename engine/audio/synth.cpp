/*
 * Turns a recipe into samples. Mix sends each layer to one of three tracks, for lasting tones,
 * lasting noise and single events, and AddLayer computes it there sample by sample: oscillator,
 * filters, drive, volume. Take then adds the room and folds the tracks into one length, and Master
 * removes the lowest tones and sets the level. One generator, seeded by the variant, serves all
 * layers in turn, so another order of layers or of random draws can change how the later ones
 * sound.
 */
#include "engine/audio/synth.h"

#include <algorithm>
#include <cmath>

#include "engine/base/rng.h"
#include "engine/data/archive.h"

namespace engine {
namespace {

constexpr float kStep = 1.0f / kSoundRate;
constexpr float kRest = 90;  // a note this high is a pause

// Lets a part of the spectrum through; stable while its frequency moves.
class Filter {
 public:
  // Keeps a reference, so the SoundFilter has to outlive it.
  explicit Filter(const SoundFilter& filter) : _filter(filter), _kind(filter.kind[0]) {}
  float Run(float in, float time, size_t sample) {
    // The coefficients hold for 16 samples, which saves most calls of tan. The count must begin at
    // a multiple of 16, or the filter would start without any.
    if (sample % 16 == 0) {
      // Stays below half the sample rate, where the tan would run off to infinity.
      float hz = Clamp(_filter.hz(time), 10.0f, kSoundRate * 0.45f);
      _g = std::tan(kPi * hz * kStep);
      _k = 1 / std::max(_filter.q, 0.1f);
      _a = 1 / (1 + _g * (_g + _k));
    }
    // A state-variable filter: high is solved from the input and the two stored states, then band
    // and low follow from it.
    float high = (in - (_k + _g) * _band - _low) * _a;
    float band = _g * high + _band, low = _g * band + _low;
    _band = _g * high + band;
    _low = _g * band + low;
    // Band is multiplied by _k, or its peak would grow with q.
    return _kind == 'l' ? low : _kind == 'h' ? high : band * _k;
  }

 private:
  const SoundFilter& _filter;
  char _kind;
  float _g = 0, _k = 1, _a = 1, _band = 0, _low = 0;
};

// Rounds off the corner of a saw or a square, which would ring like a cheap toy.
float Corner(float phase, float step) {
  // step is the phase covered in one sample, so only samples within one step of the jump are
  // changed. With step 0.1, phase 0.05 becomes 0.5 and gives 0.5 + 0.5 - 0.25 - 1 = -0.25.
  if (phase < step) return phase /= step, phase + phase - phase * phase - 1;
  if (phase > 1 - step) return phase = (phase - 1) / step, phase * phase + phase + phase + 1;
  return 0;
}

class Oscillator {
 public:
  Oscillator(const std::string& wave, Rng& random) : _wave(wave), _random(random), _phase(random.Value()) {
    if (wave == "sine" || wave == "triangle") _phase = 0;  // begins without a click
  }
  float Next(float hz) {
    // Half a turn in one sample is the highest tone the sample rate can hold.
    float step = Clamp(hz * kStep, 0.0f, 0.5f);
    _phase += step;
    _phase -= std::floor(_phase);
    // The first letter is enough for all but sine, saw and square, which are told apart below.
    switch (_wave[0]) {
      case 't':
        // Phase 0 gives 1 - 4 * 0.25 = 0, so it begins at zero like a sine; its top is at phase
        // 0.25.
        return 1 - 4 * std::fabs(std::fmod(_phase + 0.25f, 1.0f) - 0.5f);
      case 'n':
        return White();
      case 'p': {  // three octaves of noise, each half as strong
        float white = White();
        _b[0] = 0.99765f * _b[0] + white * 0.0990460f;
        _b[1] = 0.96300f * _b[1] + white * 0.2965164f;
        _b[2] = 0.57000f * _b[2] + white * 1.0526913f;
        return (_b[0] + _b[1] + _b[2] + white * 0.1848f) * 0.22f;
      }
      case 'b':
        // A sum of white noise that leaks a little with each sample, so that it can't drift away.
        _b[0] = _b[0] * 0.996f + White() * 0.09f;
        return _b[0];
      case 'd':
        // step is the chance of a grain in this sample: at 441 Hz it is 0.01, which makes about
        // 441 grains a second.
        return _random.Value() < step ? _random.Range(0.3f, 1.0f) * (_random.Chance(0.5f) ? 6.0f : -6.0f) : 0;
      case 'v': {  // pulses of the vocal cords with some breath
        // The pulse fills 0.6 of a turn and its square averages 0.5 there, so 0.3 over the whole
        // turn. Taking that off keeps the wave centred on zero.
        float pulse = _phase < 0.6f ? std::sin(kPi * _phase / 0.6f) : 0;
        return (pulse * pulse - 0.3f) * 1.3f + White() * 0.08f;
      }
      default:
        break;
    }
    if (_wave == "saw") return 2 * _phase - 1 - Corner(_phase, step);
    if (_wave == "square") {
      // It jumps up at phase 0 and down at 0.5, hence two corners with opposite signs.
      return (_phase < 0.5f ? 1.0f : -1.0f) + Corner(_phase, step) -
             Corner(std::fmod(_phase + 0.5f, 1.0f), step);
    }
    return std::sin(2 * kPi * _phase);
  }

 private:
  float White() { return _random.Value() * 2 - 1; }
  const std::string& _wave;
  Rng& _random;
  float _phase, _b[3] = {};
};

// As many whole turns in a loop as come nearest to this frequency, so that its end meets its beginning.
float Fitting(float hz, float loop) { return loop > 0 ? std::max(1.0f, std::round(hz * loop)) / loop : hz; }

// Smooth and never the same: a few slow sines that don't fit each other.
class Wander {
 public:
  Wander(float hz, float loop, Rng& random) {
    for (int i = 0; i < 3; ++i) {
      // For 0.2 Hz these are about 0.12, 0.22 and 0.32 Hz, each up to 15% off. In a loop each is
      // rounded to whole turns, so that the wander closes too.
      _hz[i] = Fitting(hz * (0.6f + 0.5f * float(i)) * random.Range(0.85f, 1.15f), loop);
      _phase[i] = random.Value();
    }
  }
  float At(float time) const {
    float sum = 0;
    for (int i = 0; i < 3; ++i) sum += std::sin(2 * kPi * (_phase[i] + _hz[i] * time));
    return sum / 3;
  }

 private:
  float _hz[3], _phase[3];
};

// A given length comes first, then the last key of a gain curve. A constant gain has no end, so
// the layer lasts as long as the caller says.
float LayerLength(const SoundLayer& layer, float whole) {
  if (layer.length > 0) return layer.length;
  return layer.gain.Keys().size() > 1 ? layer.gain.LastTime() : whole;
}

// These have no turns that could be fitted to a loop; a voice has, in spite of its breath.
bool IsNoise(const SoundLayer& layer) {
  return layer.wave == "noise" || layer.wave == "pink" || layer.wave == "brown" || layer.wave == "dust";
}

// What sounds all through a loop (of so many seconds) goes round with it: its curves begin anew each time.
void AddLayer(const SoundLayer& layer, float start, float pitch, float gain, float whole, Rng& random,
              std::vector<float>& out, float loop = 0) {
  // In a loop, whole is how much to compute, which is more than one round; loop is the length of
  // the round.
  float length = loop > 0 ? whole : LayerLength(layer, whole);
  size_t first = size_t(std::max(start, 0.0f) * kSoundRate);
  if (first >= out.size()) return;
  size_t count = std::min(out.size() - first, size_t(length * kSoundRate));
  Oscillator wave(layer.wave, random);
  Wander swell(layer.swellHz, loop, random);
  const float vibratoHz = Fitting(layer.vibratoHz, loop);
  float wobbleRatio = layer.wobbleRatio;
  const size_t round = size_t(loop * kSoundRate);
  if (loop > 0 && !IsNoise(layer)) {  // so little out of tune that it fits
    // Adds up the turns of one round in the same steps of 16 samples in which the pitch is read
    // below. A loop of 2 s at 440.3 Hz has 880.6 turns, so the pitch is multiplied by 881 / 880.6.
    double turns = 0;
    for (size_t i = 0; i < round; i += 16) {
      turns += double(layer.pitch(float(i) * kStep)) * double(std::min<size_t>(16, round - i)) * kStep;
    }
    const double fitting = std::max(1.0, std::round(turns));
    pitch *= float(fitting / turns);
    // The modulating wave has to close as well: 881 turns at a ratio of 1.5 would be 1321.5, so it
    // gets 1322.
    wobbleRatio = float(std::max(1.0, std::round(fitting * layer.wobbleRatio)) / fitting);
  }
  std::vector<Filter> filters(layer.filters.begin(), layer.filters.end());
  float turn = 0, hz = 0, volume = 0, next = 0;
  for (size_t i = 0; i < count; ++i) {
    float time = float(round > 0 ? i % round : i) * kStep;
    if (i % 16 == 0) {
      hz = layer.pitch(time) * pitch;
      if (layer.vibrato > 0) hz *= 1 + layer.vibrato * std::sin(2 * kPi * vibratoHz * time);
      next = layer.gain(time + 16 * kStep) * gain;
      if (i == 0) volume = layer.gain(0) * gain;
      // With a swell of 0.6 the volume moves between 0.4 and 1, and rests at either end while the
      // wander is beyond 0.625.
      if (layer.swell > 0) next *= 1 - layer.swell * Clamp01(0.5f - 0.8f * swell.At(time + start));
    }
    // Glides, since a jump in volume every 16 samples would be heard. Each sample closes a
    // sixteenth of the gap, about 64% in a block; that is why the gain is read one block ahead.
    volume += (next - volume) / 16;
    // Whatever still sounds at its end fades in 3 ms.
    float left = loop > 0 ? 1 : float(count - i) / (0.003f * kSoundRate);
    float at = hz;
    if (layer.wobble > 0) {
      turn += hz * wobbleRatio * kStep;
      turn -= std::floor(turn);
      // The depth follows the volume, so a tone gets purer as it fades.
      at += std::sin(2 * kPi * turn) * layer.wobble * hz * std::max(volume, 0.0f);
    }
    float value = wave.Next(at);
    for (Filter& filter : filters) value = filter.Run(value, time, i);
    // The division lets a value of 1 come out as 1, however strong the drive.
    if (layer.drive > 0) value = std::tanh(value * (1 + layer.drive * 8)) / std::tanh(1 + layer.drive * 8);
    out[first + i] += value * volume * std::min(left, 1.0f);
  }
}

// Echoes of a room: eight combs and two all-passes.
void AddRoom(std::vector<float>& samples, float mix, float size) {
  constexpr int combs[] = {1116, 1188, 1277, 1356, 1422, 1491, 1557, 1617}, passes[] = {556, 225};
  // At most 0.95: below 1, so the echoes die away.
  float feedback = 0.7f + 0.25f * Clamp01(size);
  std::vector<float> wet(samples.size());
  for (int length : combs) {
    // A size of 0.5 takes the lengths as listed, the shortest about 25 ms; 0 halves them.
    std::vector<float> line(size_t(float(length) * (0.5f + size)), 0.0f);
    float dull = 0;
    size_t at = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
      float heard = line[at];
      // A low-pass inside the feedback, so an echo gets duller each time it goes round.
      dull = heard * 0.7f + dull * 0.3f;
      line[at] = samples[i] + dull * feedback;
      at = (at + 1) % line.size();
      wet[i] += heard / 8;
    }
  }
  for (int length : passes) {
    std::vector<float> line(size_t(length), 0.0f);
    size_t at = 0;
    for (float& value : wet) {
      float heard = line[at];
      // Passes all frequencies equally loud but spreads them in time, which makes the echoes
      // denser.
      line[at] = value + heard * 0.5f;
      value = heard - value * 0.5f;
      at = (at + 1) % line.size();
    }
  }
  for (size_t i = 0; i < samples.size(); ++i) samples[i] += wet[i] * mix;
}

// In a loop, tones that go on all the time fit into it, and are heard in their second round, when filters and room have
// settled. Such noise is made longer, and its tail is blended over its beginning. What happens at a moment of its own
// rings on at the beginning.
class Mix {
 public:
  Mix(const SoundRecipe& recipe, int variant)
      : _recipe(recipe),
        _whole(recipe.Length()),
        _overlap(recipe.loops ? std::min(_whole * 0.4f, 2.0f) : 0),
        _isVariant(variant > 0),
        _count(size_t(_whole * kSoundRate)),
        _tones(recipe.loops ? _count * 2 : 0),
        _noise(_count + size_t(_overlap * kSoundRate)),
        _events(_count + size_t((recipe.loops ? 3 : 0) * kSoundRate)),
        _random(uint64_t(variant) + 1) {}

  // Only a layer without notes, repetitions or scattering that lasts the whole loop goes into the
  // lasting tracks. Everything else becomes events.
  void Add(const SoundLayer& layer) {
    const bool goesOn = _recipe.loops && layer.notes.empty() && layer.times == 1;
    if (layer.scattered > 0) {
      Scatter(layer);
    } else if (!goesOn || LayerLength(layer, _whole) < _whole) {
      Play(layer);
    } else if (IsNoise(layer)) {
      AddLayer(layer, 0, 1, 1, _whole + _overlap, _random, _noise, _whole);
    } else {
      // The second beyond two rounds makes sure that rounding leaves no gap at the end; AddLayer
      // stops where the track does.
      AddLayer(layer, 0, 1, 1, _whole * 2 + 1, _random, _tones, _whole);
    }
  }

  std::vector<float> Take() {
    if (_recipe.room > 0) {
      // Before the folding, so that echoes beyond the end are carried to the beginning as well.
      for (auto* track : {&_tones, &_noise, &_events}) AddRoom(*track, _recipe.room, _recipe.roomSize);
    }
    std::vector<float> samples(_noise.begin(), _noise.begin() + std::ptrdiff_t(_count));
    const size_t extra = _noise.size() - _count;
    for (size_t i = 0; i < std::min(extra, _count); ++i) {
      const float share = float(i) / float(extra) * kPi / 2;  // equally loud on the way
      // Sample 0 is _noise[_count], just what follows the loop's last sample, so the seam can't be
      // heard. Over the overlap it turns into the plain beginning.
      samples[i] = _noise[i] * std::sin(share) + _noise[_count + i] * std::cos(share);
    }
    for (size_t i = 0; !_tones.empty() && i < _count; ++i) samples[i] += _tones[_count + i];
    // Wraps as often as needed: in a loop of 2 s, what rings at 5 s lands at 1 s.
    for (size_t i = 0; i < _events.size(); ++i) samples[i % _count] += _events[i];
    return samples;
  }

 private:
  float Differ(float by) { return 1 + by * _random.Range(-1.0f, 1.0f); }

  void Scatter(const SoundLayer& layer) {
    // Each gets an equal slot and a random place in it, so chance can't heap them up. Four in 8 s:
    // one in each 2 s, from 0.1 to 1.9 s into it.
    const float slot = (_whole - layer.start) / float(layer.scattered);
    for (int i = 0; i < layer.scattered; ++i) {
      const float start = layer.start + slot * (float(i) + _random.Range(0.05f, 0.95f));
      // Without the lower limit a spread above 0.5 could make the gain negative.
      const float pitch = Differ(layer.spread), gain = std::max(0.1f, Differ(layer.spread * 2));
      AddLayer(layer, start, pitch, gain, _whole, _random, _events);
    }
  }

  void Play(const SoundLayer& layer) {
    // Variant 0 plays its notes just as written, the others stray by up to half the spread.
    // Repetitions of a single sound use the full spread for pitch and time in every variant.
    const float own = _isVariant ? 0.5f * layer.spread : 0;
    const bool repeats = layer.notes.empty() && layer.times > 1;
    const std::vector<float> notes = layer.notes.empty() ? std::vector<float>{0} : layer.notes;
    float gain = 1, start = layer.start;
    for (int time = 0; time < layer.times; ++time) {
      for (float note : notes) {
        // Twelve semitones double the pitch: exp2(12 / 12) = 2.
        const float pitch = std::exp2(note / 12) * Differ(repeats ? layer.spread : own);
        if (note < kRest) AddLayer(layer, start, pitch, gain * Differ(own), _whole, _random, _events);
        // Also after a pause, which makes no sound but takes its time and its share of the fade.
        start += layer.step * Differ(repeats ? layer.spread : 0);
        gain *= layer.fade;
      }
    }
  }

  const SoundRecipe& _recipe;
  const float _whole, _overlap;  // s
  const bool _isVariant;
  const size_t _count;
  // Sized in the constructor from _whole, _overlap and _count, so they have to stay declared after
  // those.
  std::vector<float> _tones, _noise, _events;
  Rng _random;
};

// Without the lowest part, which no loudspeaker plays but which would take all the room; then to its level.
void Master(std::vector<float>& samples, const SoundRecipe& recipe) {
  const size_t count = samples.size();
  const SoundFilter audible{"high", Curve::Constant(35)};
  Filter filter(audible);
  // Not 0, or a silent sound would be divided by zero below.
  float highest = 1e-6f;
  // Counts on through both loops, so the filter has its coefficients from the very first sample
  // and keeps its state.
  size_t at = 0;
  if (recipe.loops) {  // comes out of its own end
    for (size_t i = count - std::min<size_t>(count, 8000); i < count; ++i) filter.Run(samples[i], 0, at++);
  }
  for (float& value : samples) {
    value = filter.Run(value, 0, at++);
    highest = std::max(highest, std::fabs(value));
  }
  if (!recipe.loops) {  // never ends with a click
    // 220 samples, about 5 ms; the very last one becomes 0.
    const size_t fade = std::min<size_t>(count, kSoundRate / 200);
    for (size_t i = 0; i < fade; ++i) samples[count - 1 - i] *= float(i) / float(fade);
  }
  // A level of 0.7 with a peak of 1.4 gives a scale of 0.5. Recipes may ask for up to 4, but get
  // 0.95 at most.
  const float scale = Clamp(recipe.level, 0.0f, 0.95f) / highest;
  for (float& value : samples) value *= scale;
}

}  // namespace

void SoundFilter::Fields(Archive& a) {
  a("kind", kind)("q", q)("hz", hz);
  if (kind != "low" && kind != "high" && kind != "band")
    a.Report("a filter is \"low\", \"high\" or \"band\", not \"" + kind + "\"");
}

namespace {
constexpr FieldRule kSeconds = Between(0.01, kLongestSound);  // left out: until it ends
}

void SoundLayer::Fields(Archive& a) {
  a("wave", wave)("start", start, AtLeast(0))("length", length, kSeconds)("vibrato", vibrato)(
      "vibratoHz", vibratoHz)("swell", swell);
  a("swellHz", swellHz)("wobble", wobble)("wobbleRatio", wobbleRatio)("drive", drive)("notes", notes)("step",
                                                                                                      step);
  a("times", times, Between(1, 1000))("fade", fade)("scattered", scattered, Between(0, 1000))(
      "spread", spread)("filters", filters);
  a("pitch", pitch)("gain", gain);
  constexpr const char* known[] = {"sine", "triangle", "saw",  "square", "noise",
                                   "pink", "brown",    "dust", "voice"};
  if (std::find(std::begin(known), std::end(known), wave) == std::end(known)) {
    a.Report("there is no wave \"" + wave + "\"");
    // Otherwise Oscillator, which goes by the first letter, might play some other wave.
    wave = "sine";
  }
}

void SoundRecipe::Fields(Archive& a) {
  a("length", length, kSeconds)("level", level, Between(0, 4))("loops", loops)(
      "variants", variants, Between(1, 100))("room", room, Between(0, 1))("roomSize", roomSize,
                                                                          Between(0, 1));
  a("layers", layers);
}

float SoundRecipe::Length() const {
  if (length > 0) return length;
  float end = 0.01f;
  for (const SoundLayer& layer : layers) {
    size_t notes = std::max<size_t>(layer.notes.size(), 1) * size_t(std::max(layer.times, 1));
    // A layer without an end of its own counts as 0 s long here, since it lasts as long as the
    // rest. Three notes 0.1 s apart, each 0.5 s long, end at 0.7 s.
    end = std::max(end, layer.start + layer.step * float(notes - 1) + LayerLength(layer, 0));
  }
  // Time for the echo to fade: 0.78 s with a roomSize of 0.4.
  return std::min(end + (room > 0 ? 0.3f + roomSize * 1.2f : 0), kLongestSound);
}

std::vector<float> MakeSound(const SoundRecipe& recipe, int variant) {
  Mix mix(recipe, variant);
  for (const SoundLayer& layer : recipe.layers) mix.Add(layer);
  std::vector<float> samples = mix.Take();
  Master(samples, recipe);
  return samples;
}

}  // namespace engine
