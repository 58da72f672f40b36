#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace world {

// People who are far from the player or behind him think and move more cheaply. Metres.
class NpcOptimizationManagerData : public engine::Asset {
 public:
  core::WorkerSettings* optimizeWorker = nullptr;
  float optimizedDistance = 8;
  float vehicleDistanceMultiplier = 5;
  float behindPuppetDistance = 20;
  float minFacingValue = -0.1f;  // cosine of the angle to the view
  void Fields(engine::Archive& a) override;
};

}  // namespace world
