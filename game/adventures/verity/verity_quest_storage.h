#pragma once
// The Verity quest.

#include <cstdint>

#include "engine/data/enum.h"
#include "engine/data/field_rule.h"
#include "game/core/time/saved_time.h"

namespace adventures {

ENGINE_ENUM(VerityQuestState, Inactive, Following, Waiting, BossSpawned, BossKilled, Completed);

struct VerityQuestStorage {
  VerityQuestState state = VerityQuestState::Inactive;
  bool isBecameFriends = false;
  int64_t captureTimestampTicks = 0;          // UTC in 100 ns since the year 1
  int64_t timerCheckpointTimestampTicks = 0;  // the same
  double timerElapsedSeconds = 0;             // at that checkpoint
  int bossHealth = 0;

  template <class A>
  void Fields(A& a) {
    a("state", state);
    a("isBecameFriends", isBecameFriends);
    core::SavedTime(a, "captureTimestampTicks", captureTimestampTicks, core::kUtcTicks);
    core::SavedTime(a, "timerCheckpointTimestampTicks", timerCheckpointTimestampTicks, core::kUtcTicks);
    core::SavedWait(a, "timerElapsedSeconds", timerElapsedSeconds);
    a("bossHealth", bossHealth, engine::Count);
  }
};

}  // namespace adventures
