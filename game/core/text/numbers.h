#pragma once
// Every number that a player reads, written as in his language.
//
//   Number(52770)                     "52,770"    in Russian "52 770"
//   Number(45000, Unit::Money)        "$45,000"              "$45 000"
//   Number(57.25, Unit::Percent, 1)   "57.3%"                "57,3%"
//   Number(97, Unit::Metres)          "97 m"                 "97 м"

#include <string>

namespace core {

enum class Unit { None, Money, Percent, Metres };

// Has at most so many decimals: zeros at the end are left out.
std::string Number(double value, Unit unit = Unit::None, int decimals = 0);
std::string NumberWithSign(double value, Unit unit = Unit::None);  // "+$500", "-$500", "+0"

}  // namespace core
