#pragma once
// Pet eggs: found, in the incubator, hatched.

#include <cstdint>
#include <vector>

#include "engine/data/field_rule.h"
#include "game/core/time/saved_time.h"

namespace adventures {

struct IncubatingPetEgg {
  int slot = 0;
  int petId = 0;                // item id
  int64_t checkpointTicks = 0;  // UTC in 100 ns since the year 1
  double elapsedSeconds = 0;    // at that checkpoint
  bool isReadyReported = false;

  template <class A>
  void Fields(A& a) {
    a("slot", slot, engine::AtLeast(0));
    a("petId", petId, engine::AtLeast(0));
    core::SavedTime(a, "checkpointTicks", checkpointTicks, core::kUtcTicks);
    core::SavedWait(a, "elapsedSeconds", elapsedSeconds);
    a("isReadyReported", isReadyReported);
  }
};

struct PetEggsStorage {
  std::vector<int> collected, discovered;  // item ids of the pets
  std::vector<IncubatingPetEgg> incubating;
  std::vector<int> unlockedSlots;

  template <class A>
  void Fields(A& a) {
    a("collected", collected);
    a("discovered", discovered);
    a("incubating", incubating);
    a("unlockedSlots", unlockedSlots);
  }
};

}  // namespace adventures
