#pragma once
// The collector job.

#include "engine/data/field_rule.h"

namespace minigames {

struct CollectorStorage {
  int record = 0;  // the most items collected in one run

  template <class A>
  void Fields(A& a) {
    a("record", record, engine::Count);
  }
};

}  // namespace minigames
