#pragma once

#include "engine/async/task.h"
#include "game/core/base/forward.h"

namespace npc {

class NpcInfoServiceData;

// Not built yet: people have no names and flags above their heads.
class NpcInfoProvider {
 public:
  explicit NpcInfoProvider(NpcInfoServiceData*) {}
  engine::Task<> Initialize() { return engine::Task<>::Done(); }
};

}  // namespace npc
