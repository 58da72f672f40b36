#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace world {

// How far away the camera stops drawing things, by layer.
class AutoCullingManagerData : public engine::Asset {
 public:
  core::WorkerSettings* cullingWorker = nullptr;
  std::unordered_map<std::string, float>
      layerCullingDistances;                       // metres, by layer; others: as far as it sees
  std::vector<float> qualityDistancesMultipliers;  // by quality level
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace world
