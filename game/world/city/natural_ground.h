#pragma once

#include <cstdint>

namespace world {

// What hits on land, beach and sea bed report as Found::tag. What is built upon them has another one.
constexpr uint32_t kNaturalGround = 1;

}  // namespace world
