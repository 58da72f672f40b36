#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace shop {

// Not built yet: the window in which rented things are taken.
class RentInventoryConfig : public engine::Asset {
 public:
  void Fields(engine::Archive& a) override;
};

}  // namespace shop
