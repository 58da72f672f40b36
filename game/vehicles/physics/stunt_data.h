#pragma once

#include <cmath>
#include <string>

namespace vehicles {

struct StuntData {
  std::string Title;
  float Score = 0;
  int Count = 0;
  int GetScore() const { return int(std::ceil(Score)); }
  int GetTotalScore() const { return GetScore() * Count; }
};

}  // namespace vehicles
