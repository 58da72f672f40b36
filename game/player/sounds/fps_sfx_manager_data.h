#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace player {

class FpsSfxManagerData : public engine::Asset {
 public:
  state::PlayerSFX* playerSfx = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace player
