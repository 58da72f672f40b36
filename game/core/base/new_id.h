#pragma once

#include <string>

namespace core {

// 32 random hexadecimal digits, from the system's own source: the game's random numbers can be the same in two runs.
std::string NewId();

}  // namespace core
