#include "engine/data/enum.h"

#include <algorithm>
#include <cstdlib>
#include <numeric>

namespace engine {

// The list is the text between the brackets of ENGINE_ENUM: names, some with "= number" or "= an earlier name".
EnumNames::EnumNames(const char* type, const char* list) : _type(type) {
  std::string_view rest(list);
  int next = 0;
  while (!rest.empty()) {
    size_t comma = rest.find(',');
    std::string_view entry = rest.substr(0, comma);
    rest = comma == std::string_view::npos ? std::string_view() : rest.substr(comma + 1);
    auto trim = [](std::string_view text) {
      size_t first = text.find_first_not_of(" \t\n"), last = text.find_last_not_of(" \t\n");
      return first == std::string_view::npos ? std::string_view() : text.substr(first, last - first + 1);
    };
    size_t equals = entry.find('=');
    std::string name(trim(entry.substr(0, equals)));
    if (name.empty()) continue;
    if (equals != std::string_view::npos) {
      std::string value(trim(entry.substr(equals + 1)));
      char* end = nullptr;
      next = int(std::strtol(value.c_str(), &end, 0));
      if (end == value.c_str()) {
        for (auto& [number, earlier] : _all) {
          if (earlier == value) next = number;
        }
      }
    }
    _all.emplace_back(next++, std::move(name));
  }
  _byValue.resize(_all.size());
  std::iota(_byValue.begin(), _byValue.end(), 0);
  _byName = _byValue;
  std::stable_sort(_byValue.begin(), _byValue.end(),
                   [&](int a, int b) { return _all[a].first < _all[b].first; });
  std::sort(_byName.begin(), _byName.end(), [&](int a, int b) { return _all[a].second < _all[b].second; });
}

const std::string* EnumNames::Find(int value) const {
  auto found = std::lower_bound(_byValue.begin(), _byValue.end(), value,
                                [&](int i, int v) { return _all[i].first < v; });
  return found != _byValue.end() && _all[*found].first == value ? &_all[*found].second : nullptr;
}

const int* EnumNames::Find(std::string_view name) const {
  auto found = std::lower_bound(_byName.begin(), _byName.end(), name,
                                [&](int i, std::string_view n) { return _all[i].second < n; });
  return found != _byName.end() && _all[*found].second == name ? &_all[*found].first : nullptr;
}

}  // namespace engine
