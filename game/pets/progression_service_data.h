#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace pets {

struct StepData {
  core::WordIDs Name = core::kEmptyWord;
  core::SpriteReference Icon;
  int UnlockPrice = 0;  // tokens
  state::ItemObject* UnlockedItemObject = nullptr;
  void Fields(engine::Archive& a);
};
class ProgressionVariant : public engine::Asset {
 public:
  core::WordIDs Name = core::kEmptyWord;
  std::string ID;  // stays: saves hold it
  core::SpriteReference Icon;
  std::vector<StepData> Steps;
  bool Locked = false;
  void Fields(engine::Archive& a) override;
};
class ProgressionData : public engine::Asset {
 public:
  core::ProgressionTypes Type = core::ProgressionTypes::None;
  core::WordIDs Name = core::kEmptyWord;
  core::SpriteReference Icon, Cover;
  std::vector<ProgressionVariant*> Variants;
  void Fields(engine::Archive& a) override;
};

// Not built yet: the screen of the upgrades.
class ProgressionServiceData : public engine::Asset {
 public:
  std::vector<ProgressionData*> Progressions;
  int TokensPerDay = 300;  // then rewards are cut
  float TokensRateAfterLimit = 0.1f;
  void Fields(engine::Archive& a) override;
};

struct ProgressionSettingStep {
  int unlockPrice = 0;
  void Fields(engine::Archive& a);
};
struct ProgressionSettingVariant {
  std::string id;
  std::vector<ProgressionSettingStep> steps;
  void Fields(engine::Archive& a);
};
struct ProgressionRemoteConfig {
  std::vector<ProgressionSettingVariant> variants;
  static ProgressionRemoteConfig Create(const ProgressionServiceData& data);
  void Fields(engine::Archive& a);
};

}  // namespace pets
