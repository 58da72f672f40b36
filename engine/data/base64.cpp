#include "engine/data/base64.h"

#include <array>
#include <cstdint>

#include "engine/base/errors.h"

namespace engine {
namespace {

constexpr std::string_view kLetters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

constexpr auto kValues = [] {
  std::array<int8_t, 256> values{};
  values.fill(-1);
  for (size_t i = 0; i < kLetters.size(); ++i) values[uint8_t(kLetters[i])] = int8_t(i);
  return values;
}();

int ValueOf(char letter) {
  const int value = kValues[uint8_t(letter)];
  if (value < 0) throw FormatError("The text is not Base64: it has a letter that does not belong there.");
  return value;
}

}  // namespace

std::string EncodeBase64(std::string_view bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (size_t i = 0; i < bytes.size(); i += 3) {
    size_t count = std::min<size_t>(3, bytes.size() - i);
    uint32_t group = 0;
    for (size_t k = 0; k < 3; ++k) group = group << 8 | (k < count ? uint8_t(bytes[i + k]) : 0);
    for (size_t k = 0; k < 4; ++k) text += k <= count ? kLetters[group >> (18 - 6 * k) & 63] : '=';
  }
  return text;
}

std::string DecodeBase64(std::string_view text) {
  if (text.size() % 4 != 0) throw FormatError("The text is not Base64: its length is wrong.");
  std::string bytes;
  bytes.reserve(text.size() / 4 * 3);
  for (size_t i = 0; i < text.size(); i += 4) {
    size_t count = 3;
    if (i + 4 == text.size()) count -= (text[i + 3] == '=') + (text[i + 3] == '=' && text[i + 2] == '=');
    uint32_t group = 0;
    for (size_t k = 0; k < 4; ++k) group = group << 6 | uint32_t(k <= count ? ValueOf(text[i + k]) : 0);
    for (size_t k = 0; k < count; ++k) bytes += char(group >> (16 - 8 * k) & 255);
  }
  return bytes;
}

}  // namespace engine
