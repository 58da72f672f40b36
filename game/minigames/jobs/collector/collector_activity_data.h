#pragma once

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/core/text/word_ids.h"

namespace minigames {

// What a collector's run looks like.
class CollectorActivityData : public engine::Asset {
 public:
  static constexpr const char* kKey = "collector/stars";

  core::WordIDs title{}, description{};
  std::string collectibleIcon, rewardIcon, winIcon, failIcon;
  std::string mapTemplate, collectibleTemplate, obstacleTemplate;
  core::EffectName collectEffect = core::EffectName::None;
  core::UnitSettings* vehicleTemplate = nullptr;

  bool HasVehicle() const { return vehicleTemplate != nullptr; }
  void Fields(engine::Archive& a) override;
};

}  // namespace minigames
