#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace minigames {

// Not built yet: meetings, tracks and prizes of the races.
class RacesSettings : public engine::Asset {
 public:
  void Fields(engine::Archive& a) override;
};

}  // namespace minigames
