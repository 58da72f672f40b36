#pragma once

#include <string>

#include "engine/data/field_rule.h"

namespace passes {

// How far he has come in a season of a pass, as it is stored.
struct PassProgress {
  std::string id;
  int level = 0, xp = 0;  // xp: towards the next level

  template <class A>
  void Fields(A& a) {
    constexpr int kMost = 1'000'000;  // nobody comes so far: what a damaged record says gives nothing away
    a("id", id)("level", level, engine::Between(0, kMost))("xp", xp, engine::Between(0, kMost));
    if (!a.IsReading()) return;
    if (level == kMost) level = 0;
    if (xp == kMost) xp = 0;
  }
};

}  // namespace passes
