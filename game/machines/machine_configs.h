#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace machines {

// Not built yet: the arcade's games.
class ArcadeMachineServiceData : public engine::Asset {
 public:
  void Fields(engine::Archive& a) override;
};

}  // namespace machines
