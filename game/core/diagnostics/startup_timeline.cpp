/*
 * Keeps one stopwatch for the whole start and measures against it. Begin resets it; Mark then
 * stores the time since the mark before, a Scope stores the time between its making and Close, and
 * Note keeps text pairs, all in one shared state that Finish joins into a line for CrashLogger.
 * LastMark and NowMs lend the current phase and time to other diagnostics. Begin has to come
 * first, since it clears what was gathered before.
 */
#include "game/core/diagnostics/startup_timeline.h"

#include <fmt/format.h>

#include <chrono>
#include <filesystem>
#include <optional>
#include <utility>
#include <vector>

#include "engine/app/application.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/diagnostics/quietly.h"

namespace core {
namespace {

struct State {
  std::chrono::steady_clock::time_point stopwatch = std::chrono::steady_clock::now();
  std::vector<std::pair<std::string, float>> marks, measures;
  std::vector<std::pair<std::string, std::string>> notes;
  float appToBootstrap = 0, lastMarkTime = 0;
  std::string lastMark = "PreBootstrap";
  std::optional<bool> detailed;
};
State& TheState() {
  // Never deleted, so a Scope that closes while the program exits still finds it.
  static auto* state = new State;
  return *state;
}

constexpr double kMegabyte = 1 << 20;

}  // namespace

StartupTimeline::Scope::Scope(std::string name) : _name(std::move(name)), _start(Elapsed()) {}
// The source counts as closed after the move, so the span is recorded once, by the new owner.
StartupTimeline::Scope::Scope(Scope&& other) noexcept
    : _name(std::move(other._name)), _start(other._start), _disposed(std::exchange(other._disposed, true)) {}
void StartupTimeline::Scope::Close() {
  // The flag is set before the work, so Close followed by the destructor records one span.
  if (std::exchange(_disposed, true)) return;
  Quietly([&] {
    float length = Elapsed() - _start;
    TheState().measures.emplace_back(_name, length);
    engine::log::Info("{} measure {}={:.2f}s", Tag, _name, length);
  });
}

void StartupTimeline::Begin() {
  State& s = TheState();
  s.marks.clear();
  s.measures.clear();
  s.notes.clear();
  s.appToBootstrap = float(engine::TheClock().RealTime());
  s.lastMarkTime = 0;
  s.lastMark = "Begin";
  // Started last, so the clearing above is not timed. The decision on detailed mode survives
  // Begin.
  s.stopwatch = std::chrono::steady_clock::now();
}

void StartupTimeline::Mark(std::string_view name) {
  Quietly([&] {
    State& s = TheState();
    // Marks at 1.2 s and 3.0 s store 1.2 and 1.8, as each span runs from the mark before.
    float now = Elapsed(), span = now - s.lastMarkTime;
    s.marks.emplace_back(name, span);
    s.lastMarkTime = now;
    s.lastMark = name;
    engine::log::Info("{} {} +{:.2f}s (t={:.2f}s)", Tag, name, span, now);
  });
}

StartupTimeline::Scope StartupTimeline::Measure(std::string name) { return Scope(std::move(name)); }

void StartupTimeline::Note(std::string key, std::string value) {
  Quietly([&] { TheState().notes.emplace_back(std::move(key), std::move(value)); });
}

void StartupTimeline::MemorySnapshot(std::string_view label) {
  Quietly([&] {
    engine::MemoryUse use = engine::TheApplication().Memory();
    std::string tail;
    if (Detailed()) {
      // Zero graphics memory prints as "na" in this part, while the gfx figure of the main line
      // shows 0MB.
      tail =
          fmt::format(" gfxUsed={} bgPrio={} frame={}",
                      use.graphics ? fmt::format("{:.0f}MB", double(use.graphics) / kMegabyte) : "na",
                      NameOf(engine::TheApplication().performance.loading), engine::TheClock().FrameCount());
    }
    engine::log::Info(
        "[StartupMemory] label={} alloc={:.0f}MB reserved={:.0f}MB heap={:.0f}MB gfx={:.0f}MB{}", label,
        double(use.allocated) / kMegabyte, double(use.reserved) / kMegabyte, double(use.heap) / kMegabyte,
        double(use.graphics) / kMegabyte, tail);
  });
}

void StartupTimeline::DumpResident(std::string_view) {}  // nothing to say beyond what the probes dump

void StartupTimeline::Finish() {
  Quietly([&] {
    State& s = TheState();
    std::string line = fmt::format("{} appToBootstrap={:.2f} total={:.2f}", Tag, s.appToBootstrap, Elapsed());
    for (auto* spans : {&s.marks, &s.measures}) {
      if (!spans->empty()) line += " |";
      for (auto& [name, seconds] : *spans) line += fmt::format(" {}={:.2f}", name, seconds);
    }
    if (!s.notes.empty()) line += " |";
    for (auto& [key, value] : s.notes) line += fmt::format(" {}={}", key, value);
    engine::MemoryUse use = engine::TheApplication().Memory();
    // The shift by 20 bits gives whole megabytes, rounded down: 3.9 MB prints as 3.
    line += fmt::format(" | memAlloc={}MB memReserved={}MB", use.allocated >> 20, use.reserved >> 20);
    CrashLogger::Log(line);
  });
}

std::string StartupTimeline::LastMark() { return TheState().lastMark; }
double StartupTimeline::NowMs() {
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - TheState().stopwatch)
      .count();
}
float StartupTimeline::Elapsed() { return float(NowMs() / 1000); }

bool StartupTimeline::Detailed() {
  // Kept after the first answer, so the file is looked up once and a flag file added later changes
  // nothing.
  std::optional<bool>& detailed = TheState().detailed;
  if (!detailed) {
#ifdef __OPTIMIZE__
    std::error_code error;
    // A failed lookup counts as a missing file.
    detailed = std::filesystem::exists(engine::TheApplication().DataFolder() + "/" + DetailedFlag, error);
#else
    detailed = true;
#endif
  }
  return *detailed;
}
void StartupTimeline::SetDetailed(bool detailed) { TheState().detailed = detailed; }

}  // namespace core
