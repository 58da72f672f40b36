#pragma once

#include <algorithm>
#include <functional>
#include <unordered_map>
#include <vector>

#include "engine/base/errors.h"

namespace core {

class ListExtensions {
 public:
  // Each element under its key; a key that comes twice is an error.
  template <class List, class KeyOf>
  static auto AsDictionary(const List& list, KeyOf keyOf) {
    using Element = typename List::value_type;
    using Key = std::decay_t<std::invoke_result_t<KeyOf, const Element&>>;
    std::unordered_map<Key, Element> dictionary;
    for (const Element& element : list) {
      if (!dictionary.emplace(std::invoke(keyOf, element), element).second) {
        throw engine::ArgumentError("Two elements have the same key.");
      }
    }
    return dictionary;
  }

  // As many as there are.
  template <class T>
  static std::vector<T> GetFirstElements(const std::vector<T>& list, int count) {
    return {list.begin(), list.begin() + std::clamp(count, 0, int(list.size()))};
  }
  template <class T>
  static std::vector<T> GetLastElements(const std::vector<T>& list, int count) {
    if (count < 0) throw engine::ArgumentError("A list has no " + std::to_string(count) + " elements.");
    return {list.end() - std::min(count, int(list.size())), list.end()};
  }
};

}  // namespace core
