#include "engine/engine.h"

#include <spawn.h>
#include <sys/wait.h>

#include <cstdio>
#include <filesystem>

#include "engine/testing/bench.h"
#include "engine/testing/temp_folder.h"
#include "engine/testing/test_engine.h"

extern char** environ;

namespace engine {
namespace {

// What the engine itself costs, with nothing to do and nothing to draw.
ENGINE_BENCH(empty_frame) {
  test::TestEngine engine;
  test::Figure("empty_frame", test::Milliseconds([&] { engine.Frames(100); }) * 10, "us");
}

// From the start of the process until the first picture is drawn, as the program itself reports it.
double FirstPicture() {
  test::TempFolder data;
  std::string program = (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "zelvorin").string();
  std::string option = "--data=" + data.Path();
  char offScreen[] = "--off-screen", stop[] = "--stop-after=0";
  char* arguments[] = {program.data(), offScreen, stop, option.data(), nullptr};
  pid_t child = 0;
  if (posix_spawn(&child, program.c_str(), nullptr, nullptr, arguments, environ) != 0) return -1;
  int status = 0;
  waitpid(child, &status, 0);
  std::string log = test::ReadFile(data / "log.txt");
  double seconds = -1;
  size_t line = log.find("[Run] The first picture");
  if (line != std::string::npos)
    std::sscanf(log.c_str() + line, "[Run] The first picture stood after %lf", &seconds);
  return seconds;
}

ENGINE_BENCH(first_picture) {
  FirstPicture();  // warms the disk's cache
  double best = 1e9;
  for (int i = 0; i < 3; ++i) best = std::min(best, FirstPicture());
  if (best < 0) {
    std::fprintf(stderr, "The game has drawn no picture.\n");
  } else {
    test::Figure("first_picture", best * 1000, "ms");
  }
}

}  // namespace
}  // namespace engine
