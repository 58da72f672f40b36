#pragma once
// Votes of the community.

#include <cstdint>
#include <string>

#include "engine/data/field_rule.h"
#include "game/core/time/saved_time.h"
#include "game/state/storage/saved_dictionary.h"

namespace profile {

struct VoteRecord {
  std::string id;
  int64_t timestamp = 0, timestampAhead = 0;  // of its start, Unix seconds; core::MendStart
  int count = 0;                              // points given
  int clicks = 0;                             // votes made

  template <class A>
  void Fields(A& a) {
    a("id", id);
    core::SavedTime(a, "timestamp", timestamp);
    a("timestampAhead", timestampAhead, engine::AtLeast(0));
    a("count", count, engine::Count)("clicks", clicks, engine::Count);
  }
};
using VoteDictionary = state::SavedDictionary<std::string, VoteRecord>;

struct VoteStorage {
  VoteDictionary votes;

  template <class A>
  void Fields(A& a) {
    a("votes", votes);
  }
};

}  // namespace profile
