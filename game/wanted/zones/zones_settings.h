#pragma once

#include "engine/content/asset.h"
#include "game/core/base/forward.h"
#include "game/core/base/tags_layers.h"

namespace wanted {

// Not built yet: the zones' pay walls, jets and soldiers, whose settings belong here.
class ZonesSettings : public engine::Asset {
 public:
  core::WorkerSettings* ShootingSettings = nullptr;  // of the turrets
  core::LayerSet ShootingObstaclesLayers;            // what stops their bullets
  core::TemplateReference ItemLock;                  // shown on a weapon that cannot be taken
  void Fields(engine::Archive& a) override;
};

}  // namespace wanted
