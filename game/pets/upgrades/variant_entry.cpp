#include "game/pets/upgrades/variant_entry.h"

#include <algorithm>

#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"

namespace pets {

VariantEntry::VariantEntry(const ProgressionVariant& variant, core::ProgressionTypes type, int stepUnlocked,
                           bool hasToNotify)
    : Variant(&variant),
      Type(type),
      StepUnlocked(std::min(stepUnlocked, int(variant.Steps.size()) - 1)),
      Completed(stepUnlocked >= int(variant.Steps.size()) - 1),
      Unlocked(stepUnlocked >= 0),
      HasToNotify(hasToNotify) {}

std::vector<StepData> VariantEntry::GetSteps() const {
  std::vector<StepData> steps = Variant->Steps;
  if (!core::ConfigProvider::Config) return steps;
  const auto& variants = core::ConfigProvider::Config->ProgressionRemoteConfig.variants;
  auto found = std::ranges::find(variants, Variant->ID, &ProgressionSettingVariant::id);
  if (found == variants.end()) return steps;
  for (size_t i = 0; i < std::min(steps.size(), found->steps.size()); ++i)
    steps[i].UnlockPrice = found->steps[i].unlockPrice;
  return steps;
}

int VariantEntry::GetNextStepIndex() const {
  return Unlocked ? std::max(0, std::min(StepUnlocked + 1, int(Variant->Steps.size()) - 1)) : 0;
}

}  // namespace pets
