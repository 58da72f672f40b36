/*
 * A one-field asset whose pointer stays null until something fills it.
 */
#pragma once

#include "engine/content/asset.h"
#include "game/core/forward.h"

namespace core {

class FpsSfxManagerData : public engine::Asset {
 public:
  state::PlayerSFX* playerSfx = nullptr;
  void Fields(engine::Archive& a) override;
};

}  // namespace core
