/*
 * Holds the settings for ambience as an asset; its pointers are null and its speed 0 until Fields
 * fills them.
 */
#pragma once

#include "engine/content/asset.h"
#include "game/core/forward.h"

namespace core {

class AmbienceManagerData : public engine::Asset {
 public:
  WorkerSettings* checkWorker = nullptr;
  AmbienceClips* defaultAmbience = nullptr;
  float instantFadeSpeed = 0;  // volume a second
  void Fields(engine::Archive& a) override;
};

}  // namespace core
