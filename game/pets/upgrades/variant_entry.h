#pragma once
// Where a variant stands at one moment. It doesn't follow later changes.

#include <vector>

#include "game/pets/upgrades/progression_service_data.h"

namespace pets {

struct VariantEntry {
  VariantEntry() = default;
  VariantEntry(const ProgressionVariant& variant, core::ProgressionTypes type, int stepUnlocked,
               bool hasToNotify);

  const ProgressionVariant* Variant = nullptr;
  core::ProgressionTypes Type = core::ProgressionTypes::None;
  int StepUnlocked = -1;  // the highest; -1: none
  bool Completed = false, Unlocked = false;
  bool HasToNotify = false;

  // With the prices of the configuration, which are those that count.
  std::vector<StepData> GetSteps() const;
  int GetCurrentStepIndex() const { return Unlocked ? StepUnlocked : 0; }
  StepData GetCurrentStep() const { return GetSteps().at(size_t(GetCurrentStepIndex())); }
  int GetNextStepIndex() const;  // of a completed one the last
  StepData GetNextStep() const { return GetSteps().at(size_t(GetNextStepIndex())); }
};

}  // namespace pets
