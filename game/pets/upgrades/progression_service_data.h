#pragma once
// The trees of upgrades as a designer writes them: a tree has variants, one pet, robot or vehicle each; a variant has
// steps, each with its price, its looks and maybe a thing that it brings.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/math/vec.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/pets/earning_type.h"

namespace shop {
class UniteShopCategoryData;
}

namespace pets {

// How the model looks at a step.
struct PreviewStepData {
  core::TemplateReference Preview;                        // its root carries an IProgressionPreview
  engine::Vec3 ModelPositionOffset, ModelRotationOffset;  // metres; degrees
  engine::Vec3 CameraPositionOffset;                      // of the point that the camera looks at
  float CameraDistanceOffset = 0;                         // metres more
  void Fields(engine::Archive& a);
};

struct StepData {
  core::WordIDs Name = core::kEmptyWord;
  core::SpriteReference Icon;
  int UnlockPrice = 0;  // tokens
  ::pets::PreviewStepData PreviewStepData;
  state::ItemObject* UnlockedItemObject = nullptr;  // given once; may be none
  void Fields(engine::Archive& a);
};
class ProgressionVariant : public engine::Asset {
 public:
  core::WordIDs Name = core::kEmptyWord;
  std::string ID;  // stays: saves hold it
  core::SpriteReference Icon;
  std::vector<StepData> Steps;  // at least one
  bool Locked = false;          // shown, but not to be had
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};
class ProgressionData : public engine::Asset {
 public:
  core::ProgressionTypes Type = core::ProgressionTypes::None;
  core::WordIDs Name = core::kEmptyWord;
  core::SpriteReference Icon, Cover;
  std::vector<ProgressionVariant*> Variants;
  void Fields(engine::Archive& a) override;
};

struct EarningData {
  EarningType activity = EarningType::None;
  core::SpriteReference icon;
  core::WordIDs name = core::kEmptyWord, instructions = core::kEmptyWord;
  void Fields(engine::Archive& a);
};

class ProgressionServiceData : public engine::Asset {
 public:
  std::vector<ProgressionData*> Progressions;  // each type once; in the order of the tabs
  int TokensPerDay = 300;                      // then rewards are cut
  float TokensRateAfterLimit = 0.1f;
  core::TemplateReference PreviewShowcaseView;                // the stage
  shop::UniteShopCategoryData* TokensProductsData = nullptr;  // the packs of tokens
  core::WordIDs HubTabTitle = core::kEmptyWord;
  core::SpriteReference HubTabIcon;
  std::vector<EarningData> HubActivities;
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
