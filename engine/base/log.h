#pragma once
// The engine's log: to the console and to log.txt in the data folder. Callable from any thread.

#include <fmt/core.h>

#include <functional>
#include <string>
#include <string_view>

namespace engine::log {

enum class Level { Debug, Info, Warning, Error };

void Write(Level level, std::string_view text);

template <class... Args>
void Debug(fmt::format_string<Args...> text, Args&&... args) {
  Write(Level::Debug, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void Info(fmt::format_string<Args...> text, Args&&... args) {
  Write(Level::Info, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void Warning(fmt::format_string<Args...> text, Args&&... args) {
  Write(Level::Warning, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void Error(fmt::format_string<Args...> text, Args&&... args) {
  Write(Level::Error, fmt::format(text, std::forward<Args>(args)...));
}

// Sees every line while it lives; tests read the log with it. The newest one is asked first.
class Listener {
 public:
  using Callback = std::function<void(Level, std::string_view)>;
  explicit Listener(Callback callback);
  ~Listener();
  Listener(const Listener&) = delete;
  Listener& operator=(const Listener&) = delete;
};

// What goes to the console (default: Info and above).
void SetConsoleLevel(Level level);
// Starts a fresh log.txt in this folder, keeping the last one as log.previous.txt.
void OpenFile(const std::string& folder);
void CloseFile();

}  // namespace engine::log
