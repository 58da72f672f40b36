/*
 * Stamps the first frames of the start and sends them as one line to the probes' notes. Install
 * adds two components at the two ends of the update order, a coroutine for the ends of frames and
 * a watcher chained into the engine's phase hook; all of them go through MarkPhase into one shared
 * state. OnBegin closes the window a few frames later, and Finish unhooks the watcher and prints
 * each stamp relative to "Begin". Finish has to run before StartupProbes::Dump, after which Note
 * drops the line.
 */
#include <fmt/format.h>

#include <array>
#include <chrono>
#include <limits>
#include <string>

#include "engine/async/routine.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/core/diagnostics/startup_probes.h"
#include "game/core/diagnostics/startup_timeline.h"

namespace core {
namespace {

using Time = std::chrono::steady_clock::time_point;

struct Entry {
  std::string name;
  Time stamp;
  int frame = 0;
};

struct State {
  std::array<Entry, StartupFrameProbe::Capacity> entries;
  // The largest int leaves the window open until OnBegin sets a real last frame.
  int count = 0, lastFrame = std::numeric_limits<int>::max();
  bool active = false;
  engine::Ref<engine::Node> host;
} state;

bool IsTracking() { return state.active && engine::TheClock().FrameCount() <= state.lastFrame; }

void MarkPhase(const char* phase) {
  if (IsTracking()) StartupFrameProbe::Mark(phase);
}

// The first and the last component of each frame.
class StartupFrameProbeEarly : public engine::Component {
 public:
  int UpdateOrder() const override { return std::numeric_limits<int>::min(); }
  void OnStarted() override { MarkPhase("startFirst"); }
  void OnUpdate() override { MarkPhase("updateFirst"); }
  void OnLateUpdate() override { MarkPhase("lateFirst"); }
};

engine::Routine MarkEndsOfFrames() {
  while (IsTracking()) {
    co_yield engine::Wait::EndOfFrame();
    // The wait may outlast the window, so MarkPhase checks it again.
    MarkPhase("endOfFrame");
  }
}

class StartupFrameProbeLate : public engine::Component {
 public:
  int UpdateOrder() const override { return std::numeric_limits<int>::max(); }
  void OnStarted() override {
    MarkPhase("startLast");
    StartCoroutine(MarkEndsOfFrames());
  }
  void OnUpdate() override { MarkPhase("updateLast"); }
  void OnLateUpdate() override { MarkPhase("lateLast"); }
};

// Whoever watched the frames before the probe goes on watching.
void (*earlierWatcher)(const char* phase) = nullptr;
void OnPhase(const char* phase) {
  MarkPhase(phase);
  if (earlierWatcher) earlierWatcher(phase);
}

}  // namespace

void StartupFrameProbe::Install() {
  state = {};
  if (!StartupTimeline::Detailed()) return;
  state.active = true;
  Mark("beforeSceneLoad");
  // A second Install must not store OnPhase as its own predecessor, or OnPhase would call itself
  // without end.
  if (engine::Engine::onPhase != OnPhase) earlierWatcher = std::exchange(engine::Engine::onPhase, OnPhase);
  engine::Node& host = engine::Node::Create("StartupFrameProbe");
  host.KeepAcrossScenes();
  host.AddComponent<StartupFrameProbeEarly>();
  host.AddComponent<StartupFrameProbeLate>();
  state.host = &host;
}

void StartupFrameProbe::OnBegin() {
  if (!state.active) return;
  // The last frame counts too: Begin in frame 10 leaves frames 10 to 13 open. Direct calls of Mark
  // are not held to this window.
  state.lastFrame = engine::TheClock().FrameCount() + TrackedFrames;
  Mark("Begin");
}

void StartupFrameProbe::Mark(std::string_view name) {
  if (!state.active || state.count == Capacity) return;
  state.entries[size_t(state.count++)] = {std::string(name), std::chrono::steady_clock::now(),
                                          engine::TheClock().FrameCount()};
}

void StartupFrameProbe::Finish() {
  if (!state.active) return;
  // Mark ignores calls once active is false, so the last stamp is taken first.
  Mark("flush");
  state.active = false;
  if (engine::Engine::onPhase == OnPhase) engine::Engine::onPhase = earlierWatcher;
  if (state.host) state.host->Destroy();
  Time begin{};
  // Walks backwards, so the earliest "Begin" wins. Stamps before it print as negative: 12.5 ms
  // earlier gives -12.5.
  for (int i = state.count; i-- > 0;) {
    if (state.entries[size_t(i)].name == "Begin") begin = state.entries[size_t(i)].stamp;
  }
  std::string line = "[StartupFrame]";
  for (int i = 0; i < state.count; ++i) {
    const Entry& entry = state.entries[size_t(i)];
    line += fmt::format(" {}@f{}={:.1f}", entry.name, entry.frame,
                        std::chrono::duration<double, std::milli>(entry.stamp - begin).count());
  }
  StartupProbes::Note(line);
}

}  // namespace core
