#pragma once
// The collector job.

namespace minigames {

struct CollectorStorage {
  int record = 0;  // the most items collected in one run

  template <class A>
  void Fields(A& a) {
    a("record", record);
  }
};

}  // namespace minigames
