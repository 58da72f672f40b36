#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace vehicles {

// Volumes from 0 to 1, times in seconds.
class VehicleMusicPlayerData : public engine::Asset {
 public:
  core::SoundsCatalog* playlist = nullptr;
  float maxVolume = 0.14f;
  float mutedVolume = 0.03f;
  core::WorkerSettings* playerWorker = nullptr;  // its rate is the pause between two tracks
  float fadeDuration = 3;
  float playDelay = 1;
  float missionCompleteMuteDuration = 3, missionFailMuteDuration = 3;
  float Volume() const { return maxVolume; }
  void Fields(engine::Archive& a) override;
};

}  // namespace vehicles
