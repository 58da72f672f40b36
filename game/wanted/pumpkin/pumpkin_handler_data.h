#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace wanted {

struct PumpkinSkin {
  core::TemplateReference contentRef;  // the head; it grows about a point 1.2 m above its origin
  engine::Vec3 offset;                 // m from the head's bone
  void Fields(engine::Archive& a);
};

class PumpkinHandlerData : public engine::Asset {
 public:
  PumpkinSkin pumpkinSkin;
  core::EffectName pumpkinDestructionEffect = core::EffectName::None;
  std::vector<state::ItemObject*> rewards;  // who has them all has emptied the stand, and it goes
  void Fields(engine::Archive& a) override;
};

}  // namespace wanted
