#pragma once
// The monster that invades the city.

namespace minigames {

struct InvasionStorage {
  int index = 0;  // of the monster that is here or comes next
  int health = 0;
  bool isActive = false;
  int nextHealthChunkSpawn = 0;    // the health below which it loses the next reward
  int undamagedSessionsCount = 0;  // in a row
  bool hasDamageInPastSession = false;

  template <class A>
  void Fields(A& a) {
    a("index", index);
    a("health", health);
    a("isActive", isActive);
    a("nextHealthChunkSpawn", nextHealthChunkSpawn);
    a("undamagedSessionsCount", undamagedSessionsCount);
    a("hasDamageInPastSession", hasDamageInPastSession);
  }
};

}  // namespace minigames
