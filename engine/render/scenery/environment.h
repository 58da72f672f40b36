#pragma once
// Light and air. Whoever runs the hours sets these values; the renderer reads them once a frame.

#include <cstdint>

#include "engine/math/vec.h"

namespace engine {

enum class ShadowMode : int32_t { None, Hard, Soft };

struct Light {
  Color color;
  float intensity = 0;
  float shadowStrength = 1;  // 0..1
  ShadowMode shadows = ShadowMode::Soft;
  Quat rotation;  // shines along its forward; from below the horizon it gives no light
};

struct Sky {
  Color top, horizon;
  float lamps = 0;  // 0: day, 1: street lamps, windows and neon signs shine
  float stars = 0;
};

class Daylight;

class Environment {
 public:
  Environment();  // a bright day

  Light mainLight, backLight;
  Color ambientColor;
  float ambientIntensity = 1;
  float exposure = 0;  // stops, on top of the picture's own
  float contrast = 0;  // per cent
  // The one value that drives the sky, its clouds and stars, and the town's lamps: 0..24, and round again.
  float hour = 13;
  float hazeStart = 70, hazeDistance = 1300;  // m
  float underwaterFade = 0;                   // 0..1: the fog before the main camera's eyes

  // Sky, main light and ambient light as they look at this hour, smooth over the whole day.
  void SetHour(float hour);

 private:
  void Show(const Daylight& daylight, float hour);
};

}  // namespace engine
