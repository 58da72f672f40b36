#pragma once
// Keeps what takes long to work out, under a hash of all that it was made from. Any number of threads and programs may
// share a folder. Nothing in it is precious: a file that is missing, damaged or cannot be written is only made again.

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace engine {

// Goes on from an earlier hash, if one is given.
uint64_t HashBytes(std::span<const std::byte> bytes, uint64_t hash = 0);

class DiskCache {
 public:
  // Without a folder nothing is kept.
  explicit DiskCache(std::string folder = "") : _folder(std::move(folder)) {}
  // A folder of this name among the user's caches, apart from the saved game.
  static DiskCache OfUser(const std::string& name);

  std::optional<std::vector<std::byte>> Read(uint64_t key) const;
  void Write(uint64_t key, std::span<const std::byte> bytes) const;
  // Removes the files that were written longest ago until so many are left.
  void Trim(size_t most) const;

 private:
  std::string PathOf(uint64_t key) const;
  std::string _folder;
};

}  // namespace engine
