#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace world {

// How far away the camera stops drawing things, by layer.
class AutoCullingManagerData : public engine::Asset {
 public:
  core::WorkerSettings* cullingWorker = nullptr;
  std::vector<float> layerCullingDistances = std::vector<float>(32);  // metres; 0: as far as the camera sees
  std::vector<float> qualityDistancesMultipliers;                     // by quality level
  const std::vector<float>& Layers() const { return layerCullingDistances; }
  void Fields(engine::Archive& a) override;
};

}  // namespace world
