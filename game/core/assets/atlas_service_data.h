/*
 * Lists the atlases that AtlasProvider loads at the start.
 */
#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace engine {
class SpriteAtlas;
}

namespace core {

class AtlasServiceData : public engine::Asset {
 public:
  // Each key may stand here only once, as AtlasProvider throws when an atlas is registered twice.
  std::vector<engine::ContentReference<engine::SpriteAtlas>> atlases;
  void Fields(engine::Archive& a) override;
};

}  // namespace core
