#pragma once
// Votes of the community.

#include <cstdint>
#include <string>

#include "game/state/saved_dictionary.h"

namespace state {

struct VoteRecord {
  std::string id;
  int64_t timestamp = 0;  // Unix seconds
  int count = 0;          // points given
  int clicks = 0;         // votes made

  template <class A>
  void Fields(A& a) {
    a("id", id)("timestamp", timestamp)("count", count)("clicks", clicks);
  }
};
using VoteDictionary = SavedDictionary<std::string, VoteRecord>;

struct VoteStorage {
  VoteDictionary votes;

  template <class A>
  void Fields(A& a) {
    a("votes", votes);
  }
};

}  // namespace state
