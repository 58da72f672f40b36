#pragma once
// The orders in which the gameplay scene's objects come to life, run and go. All names of the game stand here; who is
// not built yet is skipped.

#include <string>
#include <vector>

namespace scene {

struct SceneOrder {
  static const std::vector<std::string> kParts, kBuild, kInitialize, kAddListeners, kRemoveListeners,
      kStartSteps, kBackground, kDeferred, kUpdaters, kFixedUpdaters, kLateUpdaters, kDispose;
};

}  // namespace scene
