#include "game/state/storage/storage_save_scheduler.h"

#include <algorithm>
#include <exception>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/clock.h"
#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "game/core/diagnostics/anr_breadcrumbs.h"
#include "game/core/diagnostics/crash_logger.h"

namespace state {

using core::AnrBreadcrumbs;

struct StorageSaveScheduler::PendingWrites {
  std::vector<std::pair<AnyStorage*, Write>> Saves;  // in the order of their requests
  double Deadline = 0;                               // seconds of real time since the start
  bool Flushing = false;

  auto Find(const AnyStorage* storage) {
    return std::find_if(Saves.begin(), Saves.end(), [&](auto& save) { return save.first == storage; });
  }
};

// Never destroyed: storages of other statics may still ask for it at the end of the process.
StorageSaveScheduler::PendingWrites& StorageSaveScheduler::State() {
  static auto* state = new PendingWrites;
  return *state;
}

void StorageSaveScheduler::Request(AnyStorage& storage, Write write) {
  PendingWrites& state = State();
  if (state.Saves.empty()) state.Deadline = engine::TheClock().RealTime() + SaveInterval;
  if (auto found = state.Find(&storage); found != state.Saves.end()) {
    found->second = std::move(write);
  } else {
    state.Saves.emplace_back(&storage, std::move(write));
  }
}

void StorageSaveScheduler::Cancel(AnyStorage& storage) {
  PendingWrites& state = State();
  if (auto found = state.Find(&storage); found != state.Saves.end()) state.Saves.erase(found);
}

bool StorageSaveScheduler::IsPending(const AnyStorage& storage) {
  return State().Find(&storage) != State().Saves.end();
}

void StorageSaveScheduler::Update() {
  PendingWrites& state = State();
  if (state.Saves.empty() && !engine::ThePreferences().IsDirty()) return;
  if (engine::TheClock().RealTime() >= state.Deadline) Flush();
}

void StorageSaveScheduler::Flush() {
  PendingWrites& state = State();
  if (state.Flushing) return;  // the flush under way commits
  struct Phase {
    PendingWrites& state;
    std::string previous = AnrBreadcrumbs::Begin(AnrBreadcrumbs::PhaseSaving);
    ~Phase() {
      AnrBreadcrumbs::End(AnrBreadcrumbs::PhaseSaving, previous);
      state.Deadline = engine::TheClock().RealTime() + SaveInterval;
      state.Flushing = false;
    }
  } phase{state};
  state.Flushing = true;

  for (auto& [storage, write] : std::vector(state.Saves)) {
    auto pending = state.Find(storage);
    if (pending == state.Saves.end()) continue;  // written or cancelled meanwhile
    state.Saves.erase(pending);
    try {
      write();
    } catch (...) {
      Request(*storage, write);
      core::CrashLogger::LogException(std::current_exception());
    }
  }
  engine::ThePreferences().Commit();
}

void StorageSaveScheduler::FlushPending() {
  if (!State().Saves.empty()) Flush();
}

void StorageSaveScheduler::FlushToDisk() {
  FlushPending();
  engine::ThePreferences().Commit(true);
}

void StorageSaveScheduler::Reset() { State() = {}; }

}  // namespace state
