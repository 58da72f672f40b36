#pragma once
// The map of the persistent records. It keeps the order in which entries were added, and an entry stays where
// it is in memory until it is removed. Stored as two lists: {"m_Keys":[3],"m_Values":[17]}. What a record's list of
// fields says about a dictionary of numbers holds for each of them.

#include <list>
#include <optional>
#include <ranges>
#include <unordered_set>
#include <utility>
#include <vector>

namespace state {

template <class K, class V>
class SavedDictionary {
 public:
  using Entry = std::pair<const K, V>;

  SavedDictionary() = default;
  SavedDictionary(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) Add(entry.first, entry.second);
  }
  SavedDictionary(const SavedDictionary& other) {
    for (const Entry& entry : other) Add(entry.first, entry.second);
  }
  SavedDictionary(SavedDictionary&& other) noexcept { *this = std::move(other); }
  SavedDictionary& operator=(const SavedDictionary& other) { return *this = SavedDictionary(other); }
  SavedDictionary& operator=(SavedDictionary&& other) noexcept {
    _entries.swap(other._entries);
    _places.swap(other._places);
    return *this;
  }

  // Null when the key is not there.
  V* Find(const K& key) {
    auto found = _places.find(key);
    return found == _places.end() ? nullptr : &(*found)->second;
  }
  const V* Find(const K& key) const { return const_cast<SavedDictionary*>(this)->Find(key); }
  bool Contains(const K& key) const { return _places.contains(key); }
  V Get(const K& key, V fallback = {}) const {
    const V* found = Find(key);
    return found ? *found : std::move(fallback);
  }
  // Adds the key with a default value when it is not there.
  V& operator[](const K& key) {
    if (V* found = Find(key)) return *found;
    _entries.emplace_back(std::piecewise_construct, std::forward_as_tuple(key), std::forward_as_tuple());
    _places.insert(std::prev(_entries.end()));
    return _entries.back().second;
  }
  // False, and nothing changed, when the key is there already.
  bool Add(K key, V value) {
    if (Contains(key)) return false;
    _entries.emplace_back(std::move(key), std::move(value));
    _places.insert(std::prev(_entries.end()));
    return true;
  }
  bool Remove(const K& key) {
    auto found = _places.find(key);
    if (found == _places.end()) return false;
    const Place place = *found;
    _places.erase(found);
    _entries.erase(place);
    return true;
  }
  void Clear() {
    _places.clear();
    _entries.clear();
  }
  int Count() const { return int(_entries.size()); }
  bool IsEmpty() const { return _entries.empty(); }

  // for (auto& [key, value] : map). Entries may be added meanwhile, but not removed.
  auto begin() { return _entries.begin(); }
  auto end() { return _entries.end(); }
  auto begin() const { return _entries.begin(); }
  auto end() const { return _entries.end(); }

  template <class Archive>
  void Fields(Archive& a) {
    if (!a.IsReading()) {
      a.WriteList("m_Keys", _entries | std::views::keys);
      a.WriteList("m_Values", _entries | std::views::values);
      return;
    }
    std::vector<std::optional<K>> keys;
    std::vector<std::optional<V>> values;
    a("m_Keys", keys)("m_Values", values, a.Rule());
    Clear();
    _places.reserve(keys.size());
    if (values.size() != keys.size()) a.Report("there are not as many values as keys");
    for (size_t i = 0; i < keys.size() && i < values.size(); ++i) {
      if (keys[i] && values[i] && !Add(std::move(*keys[i]), std::move(*values[i])))
        a.Report("a key is there twice");
    }
  }

 private:
  using Place = typename std::list<Entry>::iterator;
  struct ByKey {
    using is_transparent = void;
    static const K& KeyOf(const K& key) { return key; }
    static const K& KeyOf(const Place& place) { return place->first; }
    size_t operator()(const auto& one) const { return std::hash<K>()(KeyOf(one)); }
    bool operator()(const auto& one, const auto& other) const { return KeyOf(one) == KeyOf(other); }
  };
  std::list<Entry> _entries;
  std::unordered_set<Place, ByKey, ByKey> _places;
};

}  // namespace state
