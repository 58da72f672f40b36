/*
 * Reads and writes the data of the upgrades, field by field, through one Fields function for each
 * type that serves both directions. After reading, the service data drops variants without steps
 * and then trees without variants, and reports IDs used twice. Create turns what is left into a
 * flat list of prices by variant ID.
 */
#include "game/pets/upgrades/progression_service_data.h"

#include <set>

#include "engine/data/archive.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(pets::ProgressionVariant);
ENGINE_ASSET(pets::ProgressionData);
ENGINE_ASSET(pets::ProgressionServiceData);

namespace pets {

void PreviewStepData::Fields(engine::Archive& a) {
  a("Preview", Preview)("ModelPositionOffset", ModelPositionOffset)("ModelRotationOffset",
                                                                    ModelRotationOffset);
  a("CameraPositionOffset", CameraPositionOffset)("CameraDistanceOffset", CameraDistanceOffset);
}
void StepData::Fields(engine::Archive& a) {
  a("Name", Name)("Icon", Icon)("UnlockPrice", UnlockPrice, engine::Price)("PreviewStepData",
                                                                           PreviewStepData);
  // A step may unlock no item, so code that uses this field has to expect it to be absent.
  a("UnlockedItemObject", UnlockedItemObject, engine::MayBeMissing);
}
void ProgressionVariant::Fields(engine::Archive& a) {
  a("Name", Name)("ID", ID)("Icon", Icon)("Steps", Steps)("Locked", Locked);
}
// Both tests run, so a variant lacking steps and an ID gets two reports. Nothing is corrected
// here.
void ProgressionVariant::Check(const std::function<void(std::string)>& report) const {
  if (Steps.empty()) report("Steps: a variant needs at least one");
  if (ID.empty()) report("ID: saves know the variant by it");
}
void EarningData::Fields(engine::Archive& a) {
  a("activity", activity)("icon", icon)("name", name)("instructions", instructions);
}
void ProgressionData::Fields(engine::Archive& a) {
  a("Type", Type)("Name", Name)("Icon", Icon)("Cover", Cover)("Variants", Variants);
}
void ProgressionServiceData::Fields(engine::Archive& a) {
  a("Progressions", Progressions)("TokensPerDay", TokensPerDay, engine::AtLeast(0))(
      "TokensRateAfterLimit", TokensRateAfterLimit, engine::AtLeast(0));
  a("PreviewShowcaseView", PreviewShowcaseView, engine::MayBeMissing)("TokensProductsData",
                                                                      TokensProductsData);
  a("HubTabTitle", HubTabTitle)("HubTabIcon", HubTabIcon)("HubActivities", HubActivities);
  // Writing ends here, so saving does not prune anything. The pruning below changes the tree
  // objects themselves, not a copy.
  if (!a.IsReading()) return;
  // What has nothing to buy is told by itself, and nobody can look at it.
  for (ProgressionData* tree : Progressions)
    std::erase_if(tree->Variants, [](const ProgressionVariant* variant) { return variant->Steps.empty(); });
  // Must follow the pruning of variants: a tree whose two variants both lack steps is empty only
  // by then.
  std::erase_if(Progressions, [](const ProgressionData* tree) { return tree->Variants.empty(); });
  // One set serves all trees, because the remote config lists variants by ID without naming their
  // tree. A repeated ID is reported, but its variant stays.
  std::set<std::string> ids;
  for (const ProgressionData* tree : Progressions) {
    for (const ProgressionVariant* variant : tree->Variants) {
      if (!ids.insert(variant->ID).second) a.Report("two variants have the ID \"" + variant->ID + "\"");
    }
  }
}
void ProgressionSettingStep::Fields(engine::Archive& a) { a("unlockPrice", unlockPrice); }
void ProgressionSettingVariant::Fields(engine::Archive& a) { a("id", id)("steps", steps); }
void ProgressionRemoteConfig::Fields(engine::Archive& a) { a("variants", variants); }

// Flattens the trees: one with two variants and one with a single variant give three entries.
// Steps keep their order, so prices of 10 and 20 become the first and second step, which carry no
// other mark.
ProgressionRemoteConfig ProgressionRemoteConfig::Create(const ProgressionServiceData& data) {
  ProgressionRemoteConfig config;
  for (const ProgressionData* tree : data.Progressions) {
    for (const ProgressionVariant* variant : tree->Variants) {
      // The reference holds only until the next emplace_back, which may move the list, so each
      // entry is finished within its own round.
      ProgressionSettingVariant& made = config.variants.emplace_back();
      made.id = variant->ID;
      for (const StepData& step : variant->Steps) made.steps.push_back({step.UnlockPrice});
    }
  }
  return config;
}

}  // namespace pets
