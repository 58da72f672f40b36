#include "game/core/base/new_id.h"

#include <fmt/format.h>

#include <random>

namespace core {

std::string NewId() {
  std::random_device source;
  return fmt::format("{:08x}{:08x}{:08x}{:08x}", source(), source(), source(), source());
}

}  // namespace core
