/*
 * Reads the renderer's environment into a look, mixes two looks, and writes a mix back. Numbers
 * and colours are interpolated, the sky's hour goes the short way round the clock, and what has no
 * middle switches at one half. The sun's angle is mixed but not applied here; turning the light is
 * left to the caller.
 */
#include "game/scene/day_night/day_night_cycle_look.h"

#include "engine/engine.h"
#include "engine/render/renderer.h"

namespace scene {

using engine::Lerp;

namespace {

// The sky's hours go round: from 23 to 2 it is three hours, not twenty-one back through the day.
float LerpHour(float from, float to, float t) {
  // From 23 to 2 forward is 3, and halfway gives 0.5. From 2 to 23 it is 21, more than half the
  // round, so it becomes 3 hours back.
  float forward = engine::Repeat(to - from, 24);
  return engine::Repeat(from + (forward > 12 ? forward - 24 : forward) * engine::Clamp01(t), 24);
}

EnvironmentLight Mix(const EnvironmentLight& a, const EnvironmentLight& b, float t) {
  return {engine::Color::Lerp(a.color, b.color, t), Lerp(a.intensity, b.intensity, t),
          Lerp(a.shadowStrength, b.shadowStrength, t), t < 0.5f ? a.shadowsType : b.shadowsType};
}

void Set(engine::Light& light, const EnvironmentLight& from, const EnvironmentLight& to, float t) {
  EnvironmentLight mixed = Mix(from, to, t);
  light.color = mixed.color;
  light.intensity = mixed.intensity;
  light.shadowStrength = mixed.shadowStrength;
  // The strength decides whether there are shadows, and a mode already on is kept. When they come
  // on, the type is the target's, not the mixed one, because a captured look carries 0 there.
  if (light.shadowStrength <= 0) {
    light.shadows = engine::ShadowMode::None;
  } else if (light.shadows == engine::ShadowMode::None) {
    light.shadows = engine::ShadowMode(to.shadowsType);
  }
}

EnvironmentLight Read(const engine::Light& light) {
  return {light.color, light.intensity, light.shadowStrength, 0};
}

}  // namespace

EnvironmentParameters DayNightLook::Capture() {
  const engine::Environment& seen = engine::TheRenderer().environment;
  EnvironmentParameters look;
  look.skyboxParameters.dayTime = seen.hour;
  look.mainLight = Read(seen.mainLight);
  look.backLight = Read(seen.backLight);
  look.environmentLight = {seen.ambientColor, seen.ambientIntensity, 0, 0};
  look.volume = {seen.exposure, seen.contrast};
  return look;
}

void DayNightLook::Apply(const EnvironmentParameters& from, const EnvironmentParameters& to, float t) {
  engine::Environment& seen = engine::TheRenderer().environment;
  Set(seen.mainLight, from.mainLight, to.mainLight, t);
  Set(seen.backLight, from.backLight, to.backLight, t);
  EnvironmentLight ambient = Mix(from.environmentLight, to.environmentLight, t);
  seen.ambientColor = ambient.color;
  seen.ambientIntensity = ambient.intensity;
  seen.exposure = Lerp(from.volume.exposure, to.volume.exposure, t);
  seen.contrast = Lerp(from.volume.contrast, to.volume.contrast, t);
  seen.hour = LerpHour(from.skyboxParameters.dayTime, to.skyboxParameters.dayTime, t);
}

EnvironmentParameters DayNightLook::Blend(const EnvironmentParameters& a, const EnvironmentParameters& b,
                                          float t) {
  // At exactly one half the second look counts as the nearer, the same as for the shadow type in
  // Mix.
  const EnvironmentParameters& nearer = t < 0.5f ? a : b;
  EnvironmentParameters look;
  look.dayPeriod = nearer.dayPeriod;
  look.startPercent = nearer.startPercent;
  // Unlike the hour, the angle is mixed straight: 350 to 10 passes through 180. Whoever wants
  // another way round has to shift the angles beforehand or replace the result.
  look.skyboxParameters = {LerpHour(a.skyboxParameters.dayTime, b.skyboxParameters.dayTime, t),
                           Lerp(a.skyboxParameters.angle, b.skyboxParameters.angle, t)};
  look.mainLight = Mix(a.mainLight, b.mainLight, t);
  look.backLight = Mix(a.backLight, b.backLight, t);
  look.environmentLight = Mix(a.environmentLight, b.environmentLight, t);
  look.volume = {Lerp(a.volume.exposure, b.volume.exposure, t),
                 Lerp(a.volume.contrast, b.volume.contrast, t)};
  return look;
}

}  // namespace scene
