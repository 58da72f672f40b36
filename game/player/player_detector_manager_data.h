#pragma once

#include <string>
#include <unordered_map>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace player {

class PlayerDetectionSettings : public engine::Asset {
 public:
  float distance = 0;  // metres
  void Fields(engine::Archive& a) override;
};
// What the player notices around him.
class PlayerDetectorManagerData : public engine::Asset {
 public:
  PlayerDetectionSettings* defaultSettings = nullptr;
  std::unordered_map<std::string, PlayerDetectionSettings*> settings;  // by the detector's type
  core::WorkerSettings* detectionWorker = nullptr;
  float hintDirectionWeight = 0.6f;   // 0 to 1: the view counts so much, the distance the rest
  float hintSwitchThreshold = 0.05f;  // 0 to 1: a new hint must be better by so much

  float HintDirectionWeight() const;
  float HintDistanceWeight() const { return 1 - HintDirectionWeight(); }
  float HintSwitchThreshold() const;
  void Fields(engine::Archive& a) override;
};

}  // namespace player
