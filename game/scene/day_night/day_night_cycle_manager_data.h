#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace scene {

struct SkyboxParameters {
  float dayTime = 0;  // hour of the sky, 0 to 24
  float angle = 0;    // of the sun above the horizon, degrees
  void Fields(engine::Archive& a);
};
struct EnvironmentLight {
  engine::Color color;
  float intensity = 0;
  float shadowStrength = 0;  // 0 to 1
  int shadowsType = 0;       // 0 none, 1 hard, 2 soft
  void Fields(engine::Archive& a);
};
struct EnvironmentVolume {
  float exposure = 0;
  float contrast = 0;
  void Fields(engine::Archive& a);
};
// The look of one part of the day.
struct EnvironmentParameters {
  core::DayPeriod dayPeriod = core::DayPeriod::Day;
  float startPercent = 0;  // of the day, 0 to 1
  SkyboxParameters skyboxParameters;
  EnvironmentLight mainLight, backLight, environmentLight;
  EnvironmentVolume volume;
  void Fields(engine::Archive& a);
};

class DayNightCycleManagerData : public engine::Asset {
 public:
  core::WorkerSettings* cycleWorker = nullptr;
  float dayDuration = 0;      // seconds
  float transitionSpeed = 0;  // seconds that a change of light takes
  EnvironmentParameters dayParameters, eveningParameters, nightParameters;

  const EnvironmentParameters& Day() const { return dayParameters; }
  const EnvironmentParameters& Evening() const { return eveningParameters; }
  const EnvironmentParameters& Night() const { return nightParameters; }
  // Copies: night, evening, day.
  std::vector<EnvironmentParameters> GetOrderedParameters() const {
    return {nightParameters, eveningParameters, dayParameters};
  }
  void Fields(engine::Archive& a) override;
};

}  // namespace scene
