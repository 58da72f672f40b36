#pragma once

#include <string>

namespace profile {

struct ExpGainData {
  float Amount = 0;
  std::string Placement;
};

}  // namespace profile
