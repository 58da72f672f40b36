#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace skins {

// Not built yet: skins of weapons and vehicles, and the machine that gives them out.
class ItemSkinsConfig : public engine::Asset {
 public:
  void Fields(engine::Archive& a) override;
};

}  // namespace skins
