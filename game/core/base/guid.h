#pragma once

#include <string>

namespace core {

// 32 random hexadecimal digits, from the system's own source: never the same twice, in no installation.
std::string MakeGuid();

}  // namespace core
