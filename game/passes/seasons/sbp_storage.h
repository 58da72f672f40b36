#pragma once
// The starter pass.

#include <cstdint>
#include <limits>
#include <string>
#include <vector>

#include "game/core/time/saved_time.h"
#include "game/passes/seasons/pass_progress.h"

namespace passes {

struct SbpSeasonStorage : PassProgress {
  int64_t startedAt = 0, startAhead = 0;  // Unix seconds; core::MendStart

  template <class A>
  void Fields(A& a) {
    PassProgress::Fields(a);
    core::SavedTime(a, "startedAt", startedAt);
    a("startAhead", startAhead, engine::AtLeast(0));
  }
};

struct SbpStorage {
  std::vector<SbpSeasonStorage> seasons;
  int lastOfferDay =
      std::numeric_limits<int>::min();  // day of the player's life on which it last opened by itself

  template <class A>
  void Fields(A& a) {
    a("seasons", seasons)("lastOfferDay", lastOfferDay);
  }
  // Null when there is none.
  SbpSeasonStorage* TryGetSeason(const std::string& id) {
    for (SbpSeasonStorage& season : seasons) {
      if (season.id == id) return &season;
    }
    return nullptr;
  }
};

}  // namespace passes
