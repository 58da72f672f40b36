#pragma once
// How far the player has come in the adventures.

#include <string>
#include <vector>

namespace adventures {

struct BiomeProgress {
  std::string biomeId;
  std::vector<std::string> completedTasks, foundParts;
  bool bossDefeated = false;

  template <class A>
  void Fields(A& a) {
    a("biomeId", biomeId);
    a("completedTasks", completedTasks);
    a("foundParts", foundParts);
    a("bossDefeated", bossDefeated);
  }
};

struct AdventureStorage {
  std::vector<BiomeProgress> biomes;

  template <class A>
  void Fields(A& a) {
    a("biomes", biomes);
  }
};

}  // namespace adventures
