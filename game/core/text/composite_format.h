#pragma once
// Fills a template at run time: "{0} of {1:D2}" takes the values in order; "{{" and "}}" stand for braces.
// After a colon: F2 two decimals, N2 the same with groups of thousands, D2 at least two digits, or a pattern such as
// 0.00 or ##0.##. Points and groups of thousands are those of the player's language.

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

#include "engine/data/enum.h"

namespace core {

class FormatValue {
 public:
  FormatValue(bool value) : _value(std::string(value ? "True" : "False")) {}
  template <std::integral T>
  FormatValue(T value) : _value(int64_t(value)) {}
  template <std::floating_point T>
  FormatValue(T value) : _value(double(value)), _isSingle(sizeof(T) == 4) {}
  template <engine::NamedEnum T>
  FormatValue(T value) : _value(engine::NameOf(value)) {}
  FormatValue(std::string value) : _value(std::move(value)) {}
  FormatValue(std::string_view value) : _value(std::string(value)) {}
  FormatValue(const char* value) : _value(std::string(value)) {}
  std::string Text(std::string_view pattern = {}) const;
  bool IsWhole() const { return std::holds_alternative<int64_t>(_value); }

 private:
  std::variant<int64_t, double, std::string> _value;
  bool _isSingle = false;
};

struct NumberSigns {
  std::string point = ".", group = ",";
};
NumberSigns& TheNumberSigns();  // Localisation sets them with the language

// Throws FormatError when the template asks for a value that is not there. Whole numbers without a pattern take
// `usual`.
std::string Format(std::string_view text, std::initializer_list<FormatValue> values,
                   std::string_view usual = {});

}  // namespace core
