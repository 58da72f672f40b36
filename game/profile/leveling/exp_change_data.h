#pragma once

#include <string>

namespace profile {

// How the experience within a level has changed.
struct ExpChangeData {
  float Old = 0, New = 0, Delta = 0;
  std::string Placement;  // the deed's name in reports
  float Amount = 0;       // what it was worth
};

}  // namespace profile
