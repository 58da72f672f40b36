#include "game/core/base/min_max_value.h"

#include <algorithm>

#include "engine/base/rng.h"
#include "engine/data/archive.h"
#include "engine/engine.h"

namespace core {

float MinMaxValue::Random() const { return engine::TheRandom().Range(min, max); }
int MinMaxValue::RandomInt() const { return engine::TheRandom().Range(MinInt(), MaxInt() + 1); }
float MinMaxValue::Clamp(float value) const { return std::max(min, std::min(value, max)); }
int MinMaxValue::Clamp(int value) const { return std::max(MinInt(), std::min(value, MaxInt())); }

void MinMaxValue::Fields(engine::Archive& a) {
  engine::FieldRule rule = a.Rule();
  constexpr double most = 1e9;  // whole numbers are drawn from it, too
  rule.low = std::max(rule.low, -most), rule.high = std::min(rule.high, most);
  a("min", min, rule)("max", max, rule);
  if (a.IsReading() && max < min) a.Report("max is below min");
}

}  // namespace core
