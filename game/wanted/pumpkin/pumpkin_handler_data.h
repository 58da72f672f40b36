#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace wanted {

// Not built yet: the pumpkin-head event.
class PumpkinHandlerData : public engine::Asset {
 public:
  engine::Asset* pumpkinSkin = nullptr;
  core::EffectName pumpkinDestructionEffect = core::EffectName::None;
  std::vector<state::ItemObject*> rewards;
  void Fields(engine::Archive& a) override;
};

}  // namespace wanted
