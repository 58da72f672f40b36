#include "game/core/base/guid.h"

#include <fmt/format.h>

#include <random>

namespace core {

std::string MakeGuid() {
  std::random_device random;
  unsigned parts[4] = {random(), random(), random(), random()};
  parts[1] = (parts[1] & 0xFFFF0FFF) | 0x4000;  // the mark of a random GUID
  parts[2] = (parts[2] & 0x3FFFFFFF) | 0x80000000;
  return fmt::format("{:08x}{:08x}{:08x}{:08x}", parts[0], parts[1], parts[2], parts[3]);
}

}  // namespace core
