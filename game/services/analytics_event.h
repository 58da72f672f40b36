#pragma once
// One thing that happened, as the analytics services are told of it.

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

namespace services {

struct Param {
  std::string ParameterName;
  std::variant<int32_t, int64_t, std::string> Value;
};

struct Event {
  std::string Name;
  std::vector<Param> Parameters;
};

}  // namespace services
