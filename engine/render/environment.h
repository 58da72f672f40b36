#pragma once
// Light and air. Whoever runs the hours sets these values; the renderer reads them once a frame.

#include "engine/math/vec.h"

namespace engine {

enum class ShadowMode { None, Hard, Soft };

struct Light {
  Color color;
  float intensity = 0;
  float shadowStrength = 1;  // 0..1
  ShadowMode shadows = ShadowMode::Soft;
  Quat rotation;  // shines along its forward
};

// Of the sky, the haze and the lamps; taken from the hour unless somebody sets them.
struct Sky {
  Color top, horizon;
  Vec3 sunDisc{0, 1, 0};  // towards it; the light may fall from higher up, so that evening streets stay bright
  float discSize = 1;
  float lamps = 0;  // 0: day, 1: all lamps, windows and neon signs shine
  float stars = 0;
};

class Environment {
 public:
  Light mainLight, backLight;
  Color ambientColor;
  float ambientIntensity = 1;
  float exposure = 0;  // stops, on top of the picture's own
  float contrast = 0;  // per cent
  float hour = 13;     // 0..24: the look of the sky, its clouds and stars, and of the lamps
  Vec2 wind{1, 0.3f};  // m/s

  float seaHeight = -0.99f;
  bool hasSea = true;
  float hazeStart = 70, hazeDistance = 1300;  // m
  float underwaterFade = 0;  // 0..1: the fog in front of the main camera's eyes

  // Sun, ambient light and sky as they look at this hour, smooth over the whole day.
  void SetHour(float hour);
  static Sky SkyAt(float hour);
  static Light SunAt(float hour);
  static Color AmbientAt(float hour);
};

}  // namespace engine
