#include "engine/testing/bench.h"

#include <epoxy/gl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/testing/bench_main.h"

namespace engine::test {
namespace {

using Clock = std::chrono::steady_clock;

int figures = 0;  // printed so far

std::map<std::string, void (*)()>& Benches() {
  static std::map<std::string, void (*)()> benches;
  return benches;
}

bool Run(const std::string& name, void (*bench)()) {
  try {
    bench();
    if (figures == 0) throw std::runtime_error("It gave no figure.");
    return true;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s has failed: %s\n", name.c_str(), error.what());
    return false;
  }
}

// So that none finds the memory or the caches of another, and a crash ends only one.
bool RunInOwnProcess(const std::string& name, void (*bench)()) {
  pid_t child = fork();
  if (child == 0) std::exit(Run(name, bench) ? 0 : 1);
  int status = 0;
  if (child < 0 || waitpid(child, &status, 0) < 0) return std::perror(name.c_str()), false;
  if (WIFSIGNALED(status))
    std::fprintf(stderr, "%s has crashed: %s\n", name.c_str(), strsignal(WTERMSIG(status)));
  return status == 0;
}

}  // namespace

bool AddBench(const char* name, void (*run)()) { return Benches().emplace(name, run).second; }

void Figure(const char* name, double value, const char* unit) {
  ++figures;
  std::printf("%s = %.4g %s\n", name, value, unit);
  std::fflush(stdout);
}

double Milliseconds(const std::function<void()>& work) {
  constexpr size_t kFewest = 3, kMost = 10000;
  work();
  std::vector<double> times;
  Clock::time_point end = Clock::now() + std::chrono::seconds(1);
  while (times.size() < kFewest || (times.size() < kMost && Clock::now() < end))
    times.push_back(MillisecondsOnce(work));
  return Median(times);
}

double MillisecondsOnce(const std::function<void()>& work) {
  Clock::time_point start = Clock::now();
  work();
  return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

double Percentile(std::vector<double> values, int percent) {
  if (values.empty()) throw std::runtime_error("Nothing has been measured.");
  std::ranges::sort(values);
  return values[std::min(values.size() * size_t(percent) / 100, values.size() - 1)];
}

void FillNoPixels(bool none) { (none ? glEnable : glDisable)(GL_RASTERIZER_DISCARD); }

int RunBenches(const char* filter) {
  int count = 0, failed = 0;
  for (auto& [name, run] : Benches()) {
    if (name.find(filter) == std::string::npos) continue;
    ++count;
    // One that is asked for by its whole name stays here, where a debugger or a profiler sees it.
    failed += !(name == filter ? Run(name, run) : RunInOwnProcess(name, run));
  }
  if (count == 0) std::fprintf(stderr, "No benchmark has a name like \"%s\".\n", filter);
  return count == 0 || failed > 0;
}

}  // namespace engine::test
