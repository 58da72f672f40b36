#pragma once

#include "game/core/base/forward.h"

namespace skins {

// Not built yet: items show their plain icons.
class ItemSkinIcons {
 public:
  explicit ItemSkinIcons(ItemSkinsProvider&) {}
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace skins
