#pragma once

#include "engine/math/vec.h"

namespace core {

// Colours of money and resources in texts, and of buttons.
struct Palette {
  static constexpr engine::Color MoneyPositiveColor{0.09f, 1, 0, 1};
  static constexpr engine::Color ResourceNegativeColor{1, 0, 0.02f, 1};
  static constexpr engine::Color ResourcePositiveColor{1, 1, 1, 1};
  static constexpr engine::Color RegularButtonColor{1, 1, 1, 0.73f};
  static constexpr engine::Color ActiveButtonColor{0.2431f, 1, 0, 0.82f};
};

}  // namespace core
