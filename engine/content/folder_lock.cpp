#include "engine/content/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>

#include "engine/base/errors.h"

namespace engine {

FolderLock::FolderLock(const std::string& folder) {
  if (folder.empty()) return;
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  _file = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (_file < 0 || ::flock(_file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
  ::close(_file);
  throw IoError("The game is running already with the saves in " + folder +
                ". Close it first, or give this one another folder with --data.");
}

FolderLock::~FolderLock() {
  if (_file >= 0) ::close(_file);
}

}  // namespace engine
