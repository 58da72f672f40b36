#pragma once

#include "engine/content/asset.h"
#include "game/core/enums.h"
#include "game/core/forward.h"

namespace core {

// Boarding and leaving a vehicle, animal or robot.
class RigAnimatorSettings : public engine::Asset {
 public:
  float boardingHeightOffset = 0;
  float boardingRiseUpDuration = 0;
  float boardingFallDownDuration = 0;
  float boardingRigDuration = 0;
  float unBoardingHeightOffset = 0;
  float unBoardingRiseUpDuration = 0;
  float unBoardingFallDownDuration = 0;
  float unBoardingRigDuration = 0;
  EffectName riseEffect = EffectName::Whoosh;
  EffectName popEffect = EffectName::Pop;
  void Fields(engine::Archive& a) override;
};

class PlayerImmortalSettings : public engine::Asset {
 public:
  WorkerSettings* worker = nullptr;
  int duration = 180;  // seconds
  void Fields(engine::Archive& a) override;
};

// Brings the player back when he has left the map for too long.
class PlayerMapLimiterSettings : public engine::Asset {
 public:
  WorkerSettings* worker = nullptr;
  float maxDuration = 5;  // seconds
  void Fields(engine::Archive& a) override;
};

}  // namespace core
