#pragma once
// The collector job.

#include "game/state/storage/amounts.h"

namespace minigames {

struct CollectorStorage {
  int record = 0;  // the most items collected in one run

  template <class A>
  void Fields(A& a) {
    state::SavedAmount(a, "record", record);
  }
};

}  // namespace minigames
