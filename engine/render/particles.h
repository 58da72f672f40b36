#pragma once
// A cloud of small things: smoke, splashes, sparks, leaves.

#include <string>
#include <vector>

#include "engine/base/rng.h"
#include "engine/render/texture.h"
#include "engine/scene/component.h"

namespace engine {

class Json;

struct FloatRange {
  float low = 0, high = 0;
  constexpr FloatRange() = default;
  constexpr FloatRange(float value) : low(value), high(value) {}
  constexpr FloatRange(float low, float high) : low(low), high(high) {}
  // In content: a number, or [low, high].
  std::string FromJson(const Json& json);
  Json ToJson() const;
};

struct ParticleSettings {
  enum class Shape { Point, Sphere, Cone, Box };
  enum class Look { Soft, Glowing, Solid, Square, Star, Ring };  // Solid: balls, as water drops and smoke

  float duration = 1;  // s of emission
  bool loops = false;
  float rate = 0;  // a second
  int burst = 0;   // at once, at the start of each round
  int most = 200;  // alive at the same time
  FloatRange lifetime{1};
  FloatRange speed{1}, size{0.2f}, rotation{0}, spin{0};  // m/s, m, degrees, degrees/s
  Shape shape = Shape::Cone;                              // opens along the node's y
  float radius = 0.1f, angle = 25;
  Vec3 box{1, 1, 1};
  float gravity = 0;     // of the world's, upwards below 0
  float drag = 0;        // of the speed, a second
  Color color, colorTo;  // at the start; `endColor` at the end
  Color endColor{1, 1, 1, 0};
  float endSize = 1;  // of the first size
  Look look = Look::Soft;
  bool shines = false;  // keeps its colour whatever the light: flames, sparks
  TextureRef texture;
  bool inWorld = true;  // particles stay behind when the node moves
  float stretch = 0;    // s: long in the direction of their flight
};

class ParticleSystem : public Component {
 public:
  explicit ParticleSystem(ParticleSettings settings = {}, bool playOnStart = true)
      : settings(std::move(settings)), _playOnStart(playOnStart) {}

  ParticleSettings settings;
  float emissionMultiplier = 1, speedMultiplier = 1;
  bool unscaledTime = false;

  // With all systems below the node.
  void Play();
  void StopEmitting();
  void Clear();
  void Pause(bool paused = true);
  void Emit(int count);  // at once, this system only
  bool IsPlaying() const { return _playing && !_paused; }
  bool IsPaused() const { return _paused; }
  bool IsEmitting() const { return _emitting; }
  bool IsAlive(bool withBelow = true) const;  // emits, or any particle is there
  int Count() const { return int(_particles.size()); }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  friend class EffectPainter;
  struct Particle {
    Vec3 position, velocity;
    Color color;
    float age, life, size, rotation, spin;
  };
  void PlayOne();
  void Spawn();
  void Simulate(float seconds);

  std::vector<Particle> _particles;
  Rng _random;
  bool _playOnStart, _playing = false, _emitting = false, _paused = false;
  float _time = 0, _due = 0;
};

}  // namespace engine
