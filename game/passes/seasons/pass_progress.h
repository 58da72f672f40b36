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
    a("id", id)("level", level, engine::Count)("xp", xp, engine::Count);
  }
};

}  // namespace passes
