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
#include "game/state/storage/trade.h"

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

namespace {

struct Holds {
  int count = 0, since = 0;  // the frame of the first
  int last = 0, inVain = 0;  // up to this one they have been ended for those who forgot them
  bool toDisk = false;       // asked for while held
  bool endedInFlush = false;
} holds;

}  // namespace

int WriteHold::Hold() {
  if (!IsHeld()) holds.since = engine::TheClock().FrameCount();
  ++holds.count;
  return ++holds.last;
}

void WriteHold::LetGo(int hold) {
  if (hold <= holds.inVain || --holds.count > 0) return;
  holds.endedInFlush = true;
  std::exchange(holds.toDisk, false) ? StorageSaveScheduler::FlushToDisk() : StorageSaveScheduler::Flush();
}

bool WriteHold::IsHeld() {
  if (holds.count > 0 && engine::TheClock().FrameCount() != holds.since) {
    holds.count = 0;
    holds.inVain = holds.last;
    core::CrashLogger::LogError(
        "[Save] A trade has not ended in its frame. Its records are written as they are.");
  }
  return holds.count > 0;
}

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
  if (WriteHold::IsHeld()) return;
  if (state.Saves.empty() && !engine::ThePreferences().IsDirty()) return;
  if (engine::TheClock().RealTime() >= state.Deadline) Flush();
}

void StorageSaveScheduler::Flush() {
  PendingWrites& state = State();
  if (state.Flushing || WriteHold::IsHeld()) return;  // the flush under way commits, or the end of the trade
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

  do {  // again, when one of the writes has made a trade
    holds.endedInFlush = false;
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
  } while (holds.endedInFlush);
  engine::ThePreferences().Commit();
}

void StorageSaveScheduler::FlushPending() {
  if (!State().Saves.empty()) Flush();
}

void StorageSaveScheduler::FlushToDisk() {
  if (WriteHold::IsHeld()) {
    holds.toDisk = true;
    return;
  }
  FlushPending();
  engine::ThePreferences().Commit(true);
}

void StorageSaveScheduler::Reset() {
  State() = {};
  holds = {};
}

}  // namespace state
