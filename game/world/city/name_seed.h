#pragma once

#include <cstdint>
#include <string_view>

namespace world {

// FNV-1a: the same name gives the same street on every machine.
constexpr uint64_t SeedOf(std::string_view name) {
  uint64_t hash = 14695981039346656037ull;
  for (char c : name) hash = (hash ^ uint8_t(c)) * 1099511628211ull;
  return hash;
}

}  // namespace world
