#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace npc {

class NpcAiPoolManagerData : public engine::Asset {
 public:
  core::WorkerSettings* monitoring = nullptr;
  float maxDistance = 40;  // metres
  void Fields(engine::Archive& a) override;
};

}  // namespace npc
