#pragma once
// Which deeds earn experience, and how much. ExpGainTrackerFactory has a tracker for each kind.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace story {
class AbstractMissionData;
}

namespace profile {

class BaseExpGainRule : public engine::Asset {
 public:
  std::string placement;  // the deed's name in reports
  float expAmount = 10;
  core::SpriteReference icon;
  core::WordIDs description = core::kEmptyWord;
  void Fields(engine::Archive& a) override;
};

class ExpGainEscapePoliceRule : public BaseExpGainRule {};
class ExpGainGarbageThrowRule : public BaseExpGainRule {};
class ExpGainInvasionBossKillRule : public BaseExpGainRule {};
class ExpGainMemeCardFoundRule : public BaseExpGainRule {};
class ExpGainMiniGameCompleteRule : public BaseExpGainRule {};
class ExpGainNpcKillRule : public BaseExpGainRule {};
class ExpGainRampageBossKillRule : public BaseExpGainRule {};
class ExpGainStuntPerformedRule : public BaseExpGainRule {};

struct MissionExpGainOverrideData {
  story::AbstractMissionData* mission = nullptr;
  float ExpAmount = 0;
  void Fields(engine::Archive& a);
};
class ExpGainMissionCompleteRule : public BaseExpGainRule {
 public:
  std::vector<MissionExpGainOverrideData> MissionOverrides;  // the others earn expAmount
  void Fields(engine::Archive& a) override;
};

}  // namespace profile
