/*
 * Turns a pizza's readiness, where 1 is the perfect time, into a title, a place on the gauge and a
 * bonus multiplier. The constructor builds three ranges from the settings, and a lookup goes
 * through them from the narrowest outwards.
 */
#include "game/minigames/jobs/kitchen/kitchen_cooking_info.h"

#include <algorithm>

#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/minigames/jobs/kitchen/kitchen_settings.h"

namespace minigames {

using core::WordIDs;

KitchenCookingInfo::KitchenCookingInfo(const KitchenSettings& settings) {
  float perfect = settings.perfectCookingDeviationPercent, good = settings.goodCookingDeviationPercent;
  _ranges[kPerfect] = {1 - perfect, 1 + perfect, settings.bonusMultiplierPerfect,
                       WordIDs::kitchen_ready_perfect, WordIDs::kitchen_ready_perfect};
  _ranges[kGood] = {1 - good, 1 + good, settings.bonusMultiplierGood, WordIDs::kitchen_ready_well,
                    WordIDs::kitchen_ready_overcooked};
  // The upper end mirrors the least completion about 1: with a minimum of 0.6 the range ends at 2
  // - 0.6 = 1.4.
  _ranges[kWorse] = {0, 2 - settings.minCookingCompletionPercent, settings.bonusMultiplierWorse,
                     WordIDs::kitchen_ready_raw, WordIDs::kitchen_ready_burnt};
  _minValue = std::ranges::min(_ranges, {}, &KitchenReadinessRange::min).min;
  _maxValue = std::ranges::max(_ranges, {}, &KitchenReadinessRange::max).max;
}

float KitchenCookingInfo::GetProgress(float readiness) const {
  return engine::Clamp01(readiness / _maxValue);
}

KitchenCookingState KitchenCookingInfo::GetState(float readiness) const {
  readiness = std::clamp(readiness, _minValue, _maxValue);
  size_t index = kPerfect;
  while (index < kWorse && !_ranges[index].InRange(readiness)) ++index;
  const KitchenReadinessRange& range = _ranges[index];
  // The title tells too early from too late by the next better range. If good ends at 1.2, a
  // readiness of 1.3 gives the right title and 0.5 the left; perfect has no range within it.
  bool isLate = index > kPerfect && readiness > _ranges[index - 1].max;
  return {core::Ln::Get(isLate ? range.rightTitle : range.leftTitle), GetProgress(readiness),
          range.multiplier};
}

}  // namespace minigames
