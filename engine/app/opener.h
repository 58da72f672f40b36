#pragma once
// Hands addresses and folders to the desktop.

#include <string>

namespace engine {

// An address that may be opened: https, and only letters that stand in an address.
bool IsSafeUrl(const std::string& url);

// Opens it with the program that the desktop has for it. No shell is involved. False when there is no such
// program.
bool OpenOnDesktop(const std::string& target);

}  // namespace engine
