#pragma once
// Base64: the standard alphabet, padded, on one line.

#include <string>
#include <string_view>

namespace engine {

std::string EncodeBase64(std::string_view bytes);
// Throws FormatError when the text is anything else.
std::string DecodeBase64(std::string_view text);

}  // namespace engine
