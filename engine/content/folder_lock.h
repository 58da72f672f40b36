#pragma once
// Keeps other programs of ours out of a data folder: two that write there would destroy each other's saves. The
// system lets go of it when the process ends, however it ends.

#include <string>

namespace engine {

class FolderLock {
 public:
  // IoError when another one holds it. A folder that cannot be made has nothing to lose, and holds nobody off.
  explicit FolderLock(const std::string& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

 private:
  int _file = -1;
};

}  // namespace engine
