#pragma once

#include "game/core/base/forward.h"

namespace npc {

// Not built yet: nobody approaches the player on their own account.
class NpcProactiveProvider {
 public:
  explicit NpcProactiveProvider(NpcServiceData*) {}
  void Initialize(skins::SkinProvider&) {}
};

}  // namespace npc
