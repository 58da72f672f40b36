#pragma once

#include <string>

#include "game/core/forward.h"

namespace passes {

// Not built yet: there is no seasonal battle pass; the registry never makes one.
class BpProvider {
 public:
  void Initialize() {}
  void AutoShow(const std::string& placement) { (void)placement; }
  void Dispose() {}
};

}  // namespace passes
