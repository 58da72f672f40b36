#pragma once
// Loot boxes of bosses that still lie in the world.

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/enum.h"
#include "engine/data/field_rule.h"
#include "game/core/time/saved_time.h"

namespace minigames {

ENGINE_ENUM(DroppedLootBoxSource, Rampage, Invasion);

struct DroppedLootBoxEntry {
  std::string id;
  DroppedLootBoxSource source = DroppedLootBoxSource::Rampage;
  int sourceIndex = 0;  // the level or the invasion that it belongs to
  float x = 0, y = 0, z = 0;
  int64_t createdAtUtc = 0;  // Unix seconds

  template <class A>
  void Fields(A& a) {
    a("id", id);
    a("source", source);
    a("sourceIndex", sourceIndex, engine::Count);
    a("x", x);
    a("y", y);
    a("z", z);
    core::SavedTime(a, "createdAtUtc", createdAtUtc);
  }
};

struct DroppedLootBoxStorage {
  std::vector<DroppedLootBoxEntry> boxes;  // oldest first

  template <class A>
  void Fields(A& a) {
    a("boxes", boxes);
  }
};

}  // namespace minigames
