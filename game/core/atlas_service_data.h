#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/forward.h"

namespace core {

class AtlasServiceData : public engine::Asset {
 public:
  std::vector<engine::ContentReference<engine::Asset>> atlases;
  void Fields(engine::Archive& a) override;
};

}  // namespace core
