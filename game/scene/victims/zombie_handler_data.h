#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace scene {

class ZombieHandlerData : public engine::Asset {
 public:
  core::UnitSettings* unit = nullptr;  // who walks on as a zombie
  core::UnitSettings* Template() const { return unit; }
  void Fields(engine::Archive& a) override;
};

}  // namespace scene
