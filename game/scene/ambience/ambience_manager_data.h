#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace scene {

class AmbienceManagerData : public engine::Asset {
 public:
  core::WorkerSettings* checkWorker = nullptr;
  core::AmbienceClips* defaultAmbience = nullptr;
  float instantFadeSpeed = 0;  // seconds that every fade takes
  void Fields(engine::Archive& a) override;
};

}  // namespace scene
