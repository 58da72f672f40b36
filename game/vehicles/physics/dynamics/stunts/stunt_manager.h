#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/scene/component.h"
#include "game/core/text/word_ids.h"

namespace vehicles {

// A turn in the air that counts.
struct Stunt {
  core::WordIDs title{};
  std::string name;
  engine::Vec3 rotationAxis;  // of the vehicle
  float precision = 0.8f;     // cosine between it and the true axis
  float scoreRate = 0;        // a degree
  float multiplier = 1;
  float angleThreshold = 360;  // degrees that make one
  float boostAdd = 0;          // nitro for 100 degrees
  std::string GetTitle() const;
  void Fields(engine::Archive& a);
};

class StuntSettings : public engine::Asset {
 public:
  float driftScoreRate = 0;     // for each m/s sideways, in 0.01 s
  float driftConnectDelay = 0;  // hundredths of a second that a drift outlasts the slide
  float driftBoostAdd = 0;
  float jumpScoreRate = 0;  // for each metre and each second
  float jumpBoostAdd = 0;
  std::vector<Stunt> stunts;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

// Makes its settings those of all vehicles. The one that started last holds.
class StuntManager : public engine::Component {
 public:
  static inline float driftScoreRateStatic = 0, driftConnectDelayStatic = 0, driftBoostAddStatic = 0;
  static inline float jumpScoreRateStatic = 0, jumpBoostAddStatic = 0;
  static inline std::vector<Stunt> stuntsStatic;

  explicit StuntManager(const StuntSettings& settings) : _settings(settings) {}
  void OnCreated() override;

 private:
  const StuntSettings& _settings;
};

}  // namespace vehicles
