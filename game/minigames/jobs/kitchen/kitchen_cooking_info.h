#pragma once
// How well a pizza is baked. Its readiness is its time in the oven over the perfect time.

#include <array>

#include "game/minigames/states/kitchen_state.h"

namespace minigames {

class KitchenSettings;

struct KitchenReadinessRange {
  float min, max;
  float multiplier;                     // of the bonus
  core::WordIDs leftTitle, rightTitle;  // below and above the better range within it

  bool InRange(float readiness) const { return min <= readiness && readiness <= max; }
};

class KitchenCookingInfo {
 public:
  enum Range { kPerfect, kGood, kWorse };  // each lies within the next

  explicit KitchenCookingInfo(const KitchenSettings& settings);

  const std::array<KitchenReadinessRange, 3>& GetRanges() const { return _ranges; }  // by Range
  float GetProgress(float readiness) const;  // along the gauge, 0 to 1
  KitchenCookingState GetState(float readiness) const;

 private:
  std::array<KitchenReadinessRange, 3> _ranges;
  float _minValue, _maxValue;  // of all ranges
};

}  // namespace minigames
