#pragma once

#include <climits>
#include <cmath>
#include <string>

namespace vehicles {

// What a stunt, or a combo of them, is worth.
struct StuntData {
  std::string Title;
  float Score = 0;
  int Count = 0;

  int GetScore() const { return std::fabs(Score) < float(INT_MAX) ? int(std::ceil(Score)) : INT_MIN; }
  int GetTotalScore() const { return int(static_cast<long long>(GetScore()) * Count); }
};

}  // namespace vehicles
