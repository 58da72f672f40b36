#include "engine/content/disk_cache.h"

#include <fmt/core.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>

namespace engine {

namespace fs = std::filesystem;

uint64_t HashBytes(std::span<const std::byte> bytes, uint64_t hash) {
  auto mix = [&hash](uint64_t word) {
    hash = (hash ^ word) * 0x9E3779B97F4A7C15ull + 1;
    hash ^= hash >> 29;
  };
  for (size_t at = 0; at < bytes.size(); at += sizeof(uint64_t)) {
    uint64_t word = 0;
    std::memcpy(&word, bytes.data() + at, std::min(sizeof word, bytes.size() - at));
    mix(word);
  }
  mix(bytes.size());
  return hash;
}

DiskCache DiskCache::OfUser(const std::string& name) {
  const char *caches = std::getenv("XDG_CACHE_HOME"), *home = std::getenv("HOME");
  if (caches && *caches) return DiskCache(fmt::format("{}/zelvorin/{}", caches, name));
  return home && *home ? DiskCache(fmt::format("{}/.cache/zelvorin/{}", home, name)) : DiskCache();
}

std::string DiskCache::PathOf(uint64_t key) const { return fmt::format("{}/{:016x}", _folder, key); }

// A file is the hash of its key and its bytes, then the bytes.
std::optional<std::vector<std::byte>> DiskCache::Read(uint64_t key) const {
  constexpr uintmax_t largest = 64 << 20;
  uint64_t check = 0;
  std::error_code error;
  uintmax_t size = _folder.empty() ? 0 : fs::file_size(PathOf(key), error);
  if (error || size < sizeof check || size > largest) return std::nullopt;
  std::vector<std::byte> bytes(size - sizeof check);
  std::ifstream file(PathOf(key), std::ios::binary);
  file.read(reinterpret_cast<char*>(&check), sizeof check);
  file.read(reinterpret_cast<char*>(bytes.data()), std::streamsize(bytes.size()));
  if (!file || check != HashBytes(bytes, key)) return std::nullopt;
  return bytes;
}

void DiskCache::Write(uint64_t key, std::span<const std::byte> bytes) const {
  if (_folder.empty()) return;
  static std::atomic<int> drafts = 0;
  std::string draft = fmt::format("{}.{}.{}", PathOf(key), getpid(), ++drafts);
  std::error_code error;
  fs::create_directories(_folder, error);
  uint64_t check = HashBytes(bytes, key);
  std::ofstream file(draft, std::ios::binary);
  file.write(reinterpret_cast<const char*>(&check), sizeof check);
  file.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
  file.close();
  if (file) fs::rename(draft, PathOf(key), error);
  if (!file || error) fs::remove(draft, error);
}

void DiskCache::Trim(size_t most) const {
  std::vector<std::pair<fs::file_time_type, fs::path>> files;
  std::error_code error, ignored;
  for (fs::directory_iterator at(_folder, error); !error && at != fs::directory_iterator();
       at.increment(error)) {
    files.emplace_back(at->last_write_time(ignored), at->path());
  }
  if (files.size() <= most) return;
  std::sort(files.begin(), files.end());
  files.resize(files.size() - most);
  for (const auto& file : files) fs::remove(file.second, ignored);
}

}  // namespace engine
