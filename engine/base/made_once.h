#pragma once
// Things that are dear to make and then kept, by name. On any thread: who asks for one that is being made waits for it.

#include <map>
#include <mutex>
#include <optional>
#include <string>

namespace engine {

template <class T>
class MadeOnce {
 public:
  template <class Make>
  const T& Get(const std::string& name, Make make) {
    Entry& entry = [&]() -> Entry& {
      std::lock_guard lock(_mutex);
      return _entries[name];
    }();
    std::lock_guard lock(entry.mutex);
    if (!entry.value) entry.value = make();
    return *entry.value;
  }

 private:
  struct Entry {
    std::mutex mutex;
    std::optional<T> value;
  };
  std::mutex _mutex;
  std::map<std::string, Entry> _entries;
};

}  // namespace engine
