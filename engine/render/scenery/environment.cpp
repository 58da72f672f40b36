#include "engine/render/scenery/environment.h"

namespace engine {
namespace {

struct Look {
  float hour;
  uint32_t sun;
  float sunStrength;
  uint32_t top, horizon, ambient;
  float ambientStrength, pitch, yaw;  // of the light
};

// The four hours of the pictures; between them everything blends.
constexpr Look kLooks[] = {
    {1, 0x9DB4E8, 0.22f, 0x0E1733, 0x2E3A70, 0x36438A, 0.95f, 49, 40},
    {7, 0xFFD9AE, 1.25f, 0x6FB1E0, 0xFBE3C4, 0x9DB2DA, 1.0f, 31, -60},
    {13, 0xFFF3DC, 1.15f, 0x3F97DB, 0xCFE9F5, 0xACC2E2, 1.0f, 54, 40},
    {20, 0xFFAE74, 1.35f, 0x41518F, 0xF7A877, 0x8588C0, 1.0f, 18, 75},
};

struct Moment {
  const Look &from, &to;
  float t;
};

Moment At(float hour) {
  hour = Repeat(hour, 24);
  for (int i = 0; i < 4; ++i) {
    const Look &from = kLooks[i], &to = kLooks[(i + 1) % 4];
    float span = Repeat(to.hour - from.hour, 24), past = Repeat(hour - from.hour, 24);
    if (past > span) continue;
    float t = past / span;
    return {from, to, t * t * (3 - 2 * t)};
  }
  return {kLooks[0], kLooks[0], 0};
}

Color Blend(const Moment& m, uint32_t Look::*color) {
  return Color::Lerp(Color::Hex(m.from.*color), Color::Hex(m.to.*color), m.t);
}

// From 0 at one hour to 1 at another.
float Ramp(float hour, float from, float to) {
  float t = Clamp01((hour - from) / (to - from));
  return t * t * (3 - 2 * t);
}

}  // namespace

Sky Environment::SkyAt(float hour) {
  Moment m = At(hour);
  hour = Repeat(hour, 24);
  Sky sky;
  sky.top = Blend(m, &Look::top);
  sky.horizon = Blend(m, &Look::horizon);
  float evening = Ramp(hour, 17.8f, 20) * 0.7f + Ramp(hour, 20, 22) * 0.3f;
  sky.lamps = std::max(evening, 1 - Ramp(hour, 5, 6.6f));
  sky.stars = std::max(Ramp(hour, 20.5f, 22.5f), 1 - Ramp(hour, 4, 5.5f));
  return sky;
}

Light Environment::SunAt(float hour) {
  Moment m = At(hour);
  Light light;
  light.color = Blend(m, &Look::sun);
  light.intensity = Lerp(m.from.sunStrength, m.to.sunStrength, m.t);
  // Sun and moon change over below the horizon, where neither gives light.
  float pitch = Lerp(m.from.pitch, m.to.pitch, m.t), yaw = LerpAngle(m.from.yaw, m.to.yaw, m.t);
  bool changes = (m.from.hour == 20 && m.to.hour == 1) || (m.from.hour == 1 && m.to.hour == 7);
  if (changes) {
    pitch = m.t < 0.5f ? Lerp(m.from.pitch, -8, m.t * 2) : Lerp(-8, m.to.pitch, m.t * 2 - 1);
    yaw = m.t < 0.5f ? m.from.yaw : m.to.yaw;
    light.color = Color::Hex(m.t < 0.5f ? m.from.sun : m.to.sun);
    light.intensity = m.t < 0.5f ? m.from.sunStrength : m.to.sunStrength;
  }
  light.rotation = Quat::FromEuler(pitch, yaw, 0);
  return light;
}

Color Environment::AmbientAt(float hour) {
  Moment m = At(hour);
  return Blend(m, &Look::ambient) * Lerp(m.from.ambientStrength, m.to.ambientStrength, m.t);
}

void Environment::SetHour(float value) {
  hour = value;
  mainLight = SunAt(value);
  ambientColor = AmbientAt(value);
  ambientIntensity = 1;
}

}  // namespace engine
