#pragma once

namespace scene {

// Not built yet: there are no pools whose idle objects could go.
class RuntimePoolCleanup {
 public:
  static int TrimUnused() { return 0; }  // how many were destroyed
};

}  // namespace scene
