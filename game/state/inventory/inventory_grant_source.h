#pragma once
// Where an item came from.

#include "engine/data/enum.h"

namespace state {

ENGINE_ENUM(InventoryGrantSource, Other = 0, ShopSoft = 1, ShopToken = 2, Reward = 4);

}  // namespace state
