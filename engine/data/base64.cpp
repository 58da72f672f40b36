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

// Four letters are three bytes.
void DecodeGroup(const char* letters, char* bytes) {
  int group = 0, signs = 0;
  for (int k = 0; k < 4; ++k) {
    const int value = kValues[uint8_t(letters[k])];
    signs |= value;
    group = group << 6 | (value & 63);
  }
  if (signs < 0) throw FormatError("The text is not Base64: it has a letter that does not belong there.");
  for (int k = 0; k < 3; ++k) bytes[k] = char(group >> (16 - 8 * k));
}

}  // namespace

std::string EncodeBase64(std::string_view bytes) {
  std::string text((bytes.size() + 2) / 3 * 4, '=');
  for (size_t i = 0; i < bytes.size(); i += 3) {
    size_t count = std::min<size_t>(3, bytes.size() - i);
    uint32_t group = 0;
    for (size_t k = 0; k < 3; ++k) group = group << 8 | (k < count ? uint8_t(bytes[i + k]) : 0);
    for (size_t k = 0; k <= count; ++k) text[i / 3 * 4 + k] = kLetters[group >> (18 - 6 * k) & 63];
  }
  return text;
}

std::string DecodeBase64(std::string_view text) {
  if (text.size() % 4 != 0) throw FormatError("The text is not Base64: its length is wrong.");
  if (text.empty()) return {};
  std::string bytes(text.size() / 4 * 3, '\0');
  const size_t last = text.size() - 4;
  for (size_t i = 0; i < last; i += 4) DecodeGroup(&text[i], &bytes[i / 4 * 3]);
  std::string end(text.substr(last));
  size_t missing = 0;
  while (missing < 2 && end[3 - missing] == '=') end[3 - missing++] = 'A';
  DecodeGroup(end.data(), &bytes[last / 4 * 3]);
  bytes.resize(bytes.size() - missing);
  return bytes;
}

}  // namespace engine
