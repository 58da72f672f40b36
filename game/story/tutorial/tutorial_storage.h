#pragma once
// Tutorials and one-time hints that the player has seen.

#include <string>
#include <vector>

namespace story {

struct TutorialStorage {
  std::vector<std::string> CompletedTutorials;
  std::vector<std::string> StartedTutorials;  // once per start, until it is completed

  template <class A>
  void Fields(A& a) {
    a("CompletedTutorials", CompletedTutorials)("StartedTutorials", StartedTutorials);
  }
};

}  // namespace story
