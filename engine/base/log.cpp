#include "engine/base/log.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <mutex>
#include <vector>

namespace engine::log {
namespace {

struct Sinks {
  std::recursive_mutex mutex;
  std::vector<std::pair<Listener*, Listener::Callback>> listeners;
  Level console = Level::Info;
  std::FILE* file = nullptr;
  std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
};
Sinks& TheSinks() {  // never destroyed: other statics log while they die
  static auto* sinks = new Sinks;
  return *sinks;
}

}  // namespace

void Write(Level level, std::string_view text) {
  Sinks& sinks = TheSinks();
  std::lock_guard lock(sinks.mutex);
  constexpr const char* names[] = {"debug", "info", "warning", "error"};
  double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - sinks.start).count();
  std::string line = fmt::format("{:9.3f} {:7} {}\n", seconds, names[int(level)], text);
  if (level >= sinks.console) std::fwrite(line.data(), 1, line.size(), stderr);
  if (sinks.file) {
    std::fwrite(line.data(), 1, line.size(), sinks.file);
    std::fflush(sinks.file);
  }
  auto listeners = sinks.listeners;
  for (size_t i = listeners.size(); i-- > 0;) listeners[i].second(level, text);
}

Listener::Listener(Callback callback) {
  std::lock_guard lock(TheSinks().mutex);
  TheSinks().listeners.emplace_back(this, std::move(callback));
}
Listener::~Listener() {
  std::lock_guard lock(TheSinks().mutex);
  std::erase_if(TheSinks().listeners, [this](auto& entry) { return entry.first == this; });
}

void SetConsoleLevel(Level level) {
  std::lock_guard lock(TheSinks().mutex);
  TheSinks().console = level;
}

void OpenFile(const std::string& folder) {
  CloseFile();
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  std::filesystem::rename(folder + "/log.txt", folder + "/log.previous.txt", error);
  std::lock_guard lock(TheSinks().mutex);
  TheSinks().file = std::fopen((folder + "/log.txt").c_str(), "w");
}

void CloseFile() {
  std::lock_guard lock(TheSinks().mutex);
  if (TheSinks().file) std::fclose(TheSinks().file);
  TheSinks().file = nullptr;
}

}  // namespace engine::log
