#pragma once
// Names content without loading it: the key may be empty or wrong. content.h loads it.

#include <string>

namespace engine {

template <class T>
struct ContentReference {
  std::string key;
  std::string part;  // a sprite of an atlas, else empty
  bool IsValid() const { return !key.empty(); }
  // In content files: "key" or "key#part".
  std::string Text() const { return part.empty() ? key : key + '#' + part; }
  bool operator==(const ContentReference&) const = default;
};

}  // namespace engine
