#pragma once
// The starter pass.

#include <cstdint>
#include <limits>
#include <string>
#include <vector>

namespace passes {

struct SbpSeasonStorage {
  std::string id;
  int level = 0, xp = 0;  // xp: towards the next level
  int64_t startedAt = 0;  // Unix seconds

  template <class A>
  void Fields(A& a) {
    a("id", id)("level", level)("xp", xp)("startedAt", startedAt);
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
