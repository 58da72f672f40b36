#pragma once
// Looks over all that is on the screen now, as a finger would.

#include <string>
#include <vector>

namespace game::test {

// A line for each control that is too small for a thumb on a phone, cut off, covered by something or not to be tapped
// by its name, and for each text that leaves the screen, its
// box or what it is written on, is too small to be read there or lies on another one. What lies behind a shade or
// the phone, or is scrolled out of its list, doesn't count.
std::vector<std::string> AuditScreen();

}  // namespace game::test
