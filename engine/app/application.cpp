#include "engine/app/application.h"

#include <malloc.h>
#include <unistd.h>

#include <cstdio>

#include "engine/engine.h"

namespace engine {

Application::Application(const EngineOptions& options) : _dataFolder(options.dataFolder) {}

void Application::Quit(int exitCode) {
  if (_quitting) return;
  _quitting = true;
  _exitCode = exitCode;
  OnQuit();
}

std::string Application::Version() const { return "0.1.0"; }
void Application::BeginFrame() {}

MemoryUse Application::Memory() const {
  MemoryUse use;
  if (std::FILE* file = std::fopen("/proc/self/statm", "r")) {
    long long total = 0, resident = 0;
    if (std::fscanf(file, "%lld %lld", &total, &resident) == 2) {
      use.reserved = total * sysconf(_SC_PAGESIZE);
      use.allocated = resident * sysconf(_SC_PAGESIZE);
    }
    std::fclose(file);
  }
  use.heap = int64_t(mallinfo2().uordblks);
  return use;
}

int Application::SystemMemoryMb() const {
  return int(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) / (1 << 20));
}

}  // namespace engine
