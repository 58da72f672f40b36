#include "game/core/text/composite_format.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/base/errors.h"

namespace core {

NumberSigns& TheNumberSigns() {
  static auto& signs = *new NumberSigns;
  return signs;
}

namespace {

// Numbers are made with a point and commas.
std::string InOwnSigns(const std::string& text) {
  std::string own;
  for (char letter : text) {
    if (letter == '.') {
      own += TheNumberSigns().point;
    } else if (letter == ',') {
      own += TheNumberSigns().group;
    } else {
      own += letter;
    }
  }
  return own;
}

// Half away from zero, as prices are rounded.
std::string Fixed(double value, int decimals, bool groups) {
  if (!std::isfinite(value)) return "0";
  double scale = std::pow(10.0, decimals);
  // The number as it is written counts, not its neighbour in binary: 1.005 lies a hair below, and goes up all the same.
  constexpr double kHair = 1 + 4e-16;
  double rounded = std::round(std::abs(value) * scale * kHair) / scale;
  char buffer[400];
  auto end = std::to_chars(buffer, buffer + sizeof buffer, rounded, std::chars_format::fixed, decimals).ptr;
  std::string text(buffer, end);
  if (groups) {
    size_t point = std::min(text.find('.'), text.size());
    for (size_t i = 3; i < point; i += 3) text.insert(point - i, ",");
  }
  return value < 0 && rounded != 0 ? '-' + text : text;
}

std::string Digits(int64_t value, int width) {
  std::string text = std::to_string(value);
  size_t sign = text[0] == '-';
  if (int(text.size() - sign) < width) text.insert(sign, size_t(width) - (text.size() - sign), '0');
  return text;
}

// 0 is a digit that is always there, # one that may be missing.
std::string Pattern(double value, std::string_view pattern) {
  size_t point = std::min(pattern.find('.'), pattern.size());
  std::string_view decimals = pattern.substr(std::min(point + 1, pattern.size()));
  std::string text = Fixed(value, int(decimals.size()), false);
  size_t needed = size_t(std::count(decimals.begin(), decimals.end(), '0'));
  if (size_t dot = text.find('.'); dot != std::string::npos) {
    while (text.size() - dot - 1 > needed && text.back() == '0') text.pop_back();
    if (text.back() == '.') text.pop_back();
  }
  return text;
}

}  // namespace

std::string FormatValue::Text(std::string_view pattern) const {
  if (auto* text = std::get_if<std::string>(&_value)) return *text;
  const int64_t* whole = std::get_if<int64_t>(&_value);
  double value = whole ? double(*whole) : std::get<double>(_value);
  if (pattern.empty()) {
    if (whole) return std::to_string(*whole);
    char buffer[64];
    auto end = _isSingle ? std::to_chars(buffer, buffer + sizeof buffer, float(value)).ptr
                         : std::to_chars(buffer, buffer + sizeof buffer, value).ptr;
    return std::string(buffer, end);
  }
  int width = pattern.size() > 1 ? std::atoi(std::string(pattern.substr(1)).c_str()) : -1;
  switch (pattern[0]) {
    case 'D':
    case 'd':
      return Digits(whole ? *whole : int64_t(value), width);
    case 'F':
    case 'f':
      return InOwnSigns(Fixed(value, width < 0 ? 2 : width, false));
    case 'N':
    case 'n':
      return InOwnSigns(Fixed(value, width < 0 ? 2 : width, true));
    default:
      return InOwnSigns(Pattern(value, pattern));
  }
}

std::string Format(std::string_view text, std::initializer_list<FormatValue> values, std::string_view usual) {
  std::string result;
  auto wrong = [&](const char* what) { throw engine::FormatError("\"" + std::string(text) + "\": " + what); };
  for (size_t i = 0; i < text.size(); ++i) {
    char letter = text[i];
    if ((letter == '{' || letter == '}') && i + 1 < text.size() && text[i + 1] == letter) {
      result += letter;
      ++i;
    } else if (letter == '{') {
      size_t close = text.find('}', i);
      if (close == std::string_view::npos) wrong("a brace stays open.");
      std::string_view inside = text.substr(i + 1, close - i - 1);
      size_t colon = std::min(inside.find(':'), inside.size());
      size_t index = values.size();
      std::from_chars(inside.data(), inside.data() + colon, index);
      if (index >= values.size()) wrong("there is no value for a placeholder.");
      const FormatValue& value = values.begin()[index];
      const std::string_view pattern = inside.substr(std::min(colon + 1, inside.size()));
      result += value.Text(pattern.empty() && value.IsWhole() ? usual : pattern);
      i = close;
    } else {
      result += letter;
    }
  }
  return result;
}

}  // namespace core
