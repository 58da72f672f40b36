#include "engine/content/prefs.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <utility>

#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/data/json.h"

namespace engine {
namespace {

constexpr char kFile[] = "/preferences.json";
constexpr char kNewFile[] = "/preferences.new";
constexpr char kOldFile[] = "/preferences.previous.json";
constexpr char kDamagedFile[] = "/preferences.damaged.json";
constexpr char kDamagedOldFile[] = "/preferences.previous.damaged.json";

bool WriteFile(const std::string& path, const std::string& text, bool toDisk) {
  int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  if (file < 0) return false;
  const char* next = text.data();
  size_t left = text.size();
  while (left > 0) {
    ssize_t written = ::write(file, next, left);
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) break;
    next += written;
    left -= size_t(written);
  }
  bool good = left == 0 && (!toDisk || ::fsync(file) == 0);
  int why = errno;
  good = ::close(file) == 0 && good;
  if (!good) errno = why;
  return good;
}

// "No file" and "nobody may look" are two things: a folder that cannot be entered now may hold a sound game.
bool IsThere(const std::string& path) {
  std::error_code error;
  const bool isThere = std::filesystem::exists(path, error);
  if (error) {
    throw IoError("Whether there is a saved game " + path + " cannot be seen: " + error.message() +
                  ". It is left as it is, and no new game begins over it.");
  }
  return isThere;
}

void SyncFolder(const std::string& folder) {
  int file = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (file < 0) return;
  ::fsync(file);
  ::close(file);
}

}  // namespace

Preferences::Preferences(std::string folder) : _folder(std::move(folder)) {
  if (_folder.empty()) return;
  std::error_code error;
  std::filesystem::create_directories(_folder, error);
  const bool isDamaged = IsThere(_folder + kFile);
  if (isDamaged) {
    if (Read(_folder + kFile)) return;
    log::Warning("[Preferences] The stored preferences are damaged; the state before them is used.");
    std::filesystem::rename(_folder + kFile, _folder + kDamagedFile, error);
  }
  if (!IsThere(_folder + kOldFile)) {
    _isLost = isDamaged;
  } else if (!Read(_folder + kOldFile)) {
    _isLost = true;
    log::Warning(
        "[Preferences] The state before them is damaged too. Both are kept aside, and a new game begins.");
    std::filesystem::rename(_folder + kOldFile, _folder + kDamagedOldFile, error);
  }
}

bool Preferences::Read(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file || std::filesystem::is_directory(path)) {
    throw IoError("The saved game " + path + " cannot be opened: " + std::strerror(file ? EISDIR : errno) +
                  ". It is left as it is, and no new game begins over it.");
  }
  std::ostringstream text;
  text << file.rdbuf();
  try {
    Json json = Json::Parse(text.str());
    if (!json.IsMap()) return false;
    for (auto& [key, value] : json.Members()) {
      if (value.IsText()) {
        _values[key] = value.AsText();
      } else {
        _values[key] = value.AsInt();
      }
    }
    return true;
  } catch (const Error& error) {
    log::Warning("[Preferences] {}: {}", path, error.what());
    return false;
  }
}

std::vector<std::string> Preferences::Keys() const {
  std::vector<std::string> keys;
  for (auto& [key, value] : _values) keys.push_back(key);
  return keys;
}
int64_t Preferences::GetInt(const std::string& key, int64_t fallback) const {
  auto found = _values.find(key);
  auto* value = found == _values.end() ? nullptr : std::get_if<int64_t>(&found->second);
  return value ? *value : fallback;
}

std::string Preferences::GetText(const std::string& key, const std::string& fallback) const {
  auto found = _values.find(key);
  auto* value = found == _values.end() ? nullptr : std::get_if<std::string>(&found->second);
  return value ? *value : fallback;
}

void Preferences::Set(const std::string& key, int64_t value) {
  _values[key] = value;
  _dirty = true;
}
void Preferences::Set(const std::string& key, const std::string& value) {
  _values[key] = value;
  _dirty = true;
}
void Preferences::Delete(const std::string& key) {
  if (_values.erase(key)) _dirty = true;
}
void Preferences::DeleteAll() {
  _dirty = _dirty || !_values.empty();
  _values.clear();
}

bool Preferences::Commit(bool toDisk) {
  if (!_dirty && !(toDisk && _unsynced)) return true;
  if (_folder.empty()) {
    _dirty = false;
    OnCommitted();
    return true;
  }
  std::string text = "{";
  for (auto& [key, value] : _values) {
    if (text.size() > 1) text += ",\n";
    text += Json(key).Write() + ":";
    text += std::holds_alternative<int64_t>(value) ? std::to_string(std::get<int64_t>(value))
                                                   : Json(std::get<std::string>(value)).Write();
  }
  text += "}\n";
  std::string file = _folder + kFile, next = _folder + kNewFile, old = _folder + kOldFile;
  bool good = WriteFile(next, text, toDisk);
  if (good) {
    // The file before stays as the fall-back: a second name for it, then the new one takes its place.
    std::string spare = old + ".new";
    ::unlink(spare.c_str());
    if (::link(file.c_str(), spare.c_str()) == 0) ::rename(spare.c_str(), old.c_str());
    good = ::rename(next.c_str(), file.c_str()) == 0;
  }
  if (!good) {
    if (!std::exchange(_failing, true))
      log::Error("[Preferences] Writing {} failed: {}. It will be tried again.", file, std::strerror(errno));
    _dirty = true;
    return false;
  }
  if (toDisk) SyncFolder(_folder);
  _dirty = false;
  _unsynced = !toDisk;
  if (std::exchange(_failing, false)) log::Info("[Preferences] {} is written again.", file);
  OnCommitted();
  return true;
}

}  // namespace engine
