#pragma once

#include <string>

namespace vehicles {

struct StuntData {
  std::string Title;
  int Score = 0, Count = 0;
};

}  // namespace vehicles
