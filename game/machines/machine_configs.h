#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace machines {

// Not built yet: the vehicles of the dream machine and its stations.
class DreamMachineSettings : public engine::Asset {
 public:
  float modelDisplayDistance = 60;  // metres
  void Fields(engine::Archive& a) override;
};
// Not built yet: the arcade's games.
class ArcadeMachineServiceData : public engine::Asset {
 public:
  void Fields(engine::Archive& a) override;
};

}  // namespace machines
