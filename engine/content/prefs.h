#pragma once
// The preferences store: small values under text keys, kept in one file of the data folder. Set changes memory;
// Commit writes the whole file. A kill at any moment leaves the old or the new state, never half a file.

#include <cstdint>
#include <fstream>
#include <map>
#include <string>
#include <variant>
#include <vector>

#include "engine/base/event.h"

namespace engine {

class Preferences {
 public:
  // Reads what is there; a damaged file is kept aside and the state before it is taken. Without a folder the values
  // live in memory alone. A file that cannot be opened may be sound: it is left alone, and this throws IoError.
  explicit Preferences(std::string folder);

  bool Has(const std::string& key) const { return _values.contains(key); }
  std::vector<std::string> Keys() const;
  int64_t GetInt(const std::string& key, int64_t fallback = 0) const;
  std::string GetText(const std::string& key, const std::string& fallback = {}) const;
  const std::string* FindText(const std::string& key) const;  // null when there is none
  // What the state before the one that was read at the start held there, for whoever finds a damaged text; null for none.
  const std::string* FindTextBefore(const std::string& key);
  void Set(const std::string& key, int64_t value);
  void Set(const std::string& key, std::string value);
  void Delete(const std::string& key);
  void DeleteAll();

  // True when what was set is on the disk. A failure is logged, and the store stays dirty for the next commit.
  // With `toDisk` it also waits until the device has it (on pause and quit).
  bool Commit(bool toDisk = false);
  bool IsDirty() const { return _dirty; }
  Event<> OnCommitted;                         // the file has what was set
  bool IsFailing() const { return _failing; }  // the last commit could not write
  bool IsLost() const { return _isLost; }      // there was a state, and nothing of it could be read
  bool hasLostPart = false;                    // noted by whoever has found a part of it damaged

 private:
  using Values = std::map<std::string, std::variant<int64_t, std::string>>;
  static bool Read(const std::string& path, std::ifstream& file, Values& values);
  static bool Read(const std::string& path, Values& values);
  std::string _folder;
  Values _values, _valuesBefore;
  std::ifstream _before;  // stays readable when the file has got a successor
  bool _dirty = false, _unsynced = false, _isLost = false;
  bool _failing = false;  // told once, not with every try
};

}  // namespace engine
