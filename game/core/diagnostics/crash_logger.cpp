/*
 * Spreads log lines, errors and exceptions over the engine's log, the crash reporter and the error
 * service. What the crash reporter should get waits in a ring until OnFirebaseInitialized settles
 * the state, and goes straight to it from then on; the error service is told at once. One State
 * holds all of this: a mutex guards the ring, and the two services are atomic pointers, so that
 * sending takes no lock.
 */
#include "game/core/diagnostics/crash_logger.h"

#include <array>
#include <atomic>
#include <mutex>
#include <utility>

#include "engine/base/errors.h"
#include "engine/base/log.h"

namespace core {
namespace {

constexpr int kPendingCapacity = 32;

struct Entry {
  std::string message;
  std::exception_ptr error;  // set for an exception, else the message counts
};

struct State {
  std::mutex mutex;  // guards the ring; never held during a call to an outside service
  std::array<Entry, kPendingCapacity> pending;
  int start = 0, count = 0;
  bool settled = false;
  std::atomic<CrashReporter*> reporter = nullptr;
  std::atomic<ErrorReports*> errors = nullptr;
};
State& TheState() {  // never destroyed: others report while they die
  static auto* state = new State;
  return *state;
}

template <class Work>
void Guarded(Work work) {
  try {
    work();
  } catch (...) {  // a failing report must not cost more than the report
  }
}

bool TryEnqueuePending(const std::string& message, const std::exception_ptr& error) {
  State& s = TheState();
  std::lock_guard lock(s.mutex);
  // Checked under the lock that also settles the state, so an entry is either in the ring before
  // the handover or refused here and sent directly by the caller.
  if (s.settled) return false;
  // The place behind the newest entry. In a full ring that is the oldest one: start 5 and count 32
  // give 37 % 32 = 5, and start then moves to 6.
  s.pending[size_t((s.start + s.count) % kPendingCapacity)] = {message, error};
  if (s.count == kPendingCapacity) {
    s.start = (s.start + 1) % kPendingCapacity;  // that was the oldest
  } else {
    ++s.count;
  }
  return true;
}

void Send(const Entry& entry) {
  // Read once, so that the check and the call use the same pointer even if Connect changes it in
  // between.
  CrashReporter* reporter = TheState().reporter;
  if (!reporter) return;
  if (entry.error) {
    reporter->RecordException(entry.error);
  } else {
    reporter->Log(entry.message);
  }
}

}  // namespace

void CrashLogger::Log(const std::string& message) {
  if (!TryEnqueuePending(message, nullptr)) Guarded([&] { Send({message, nullptr}); });
  engine::log::Info("{}", message);
}

void CrashLogger::LogError(const std::string& message) {
  engine::log::Error("{}", message);
  Guarded([&] {
    if (ErrorReports* errors = TheState().errors) errors->ReportError(message);
  });
}

void CrashLogger::LogException(const std::exception_ptr& error) {
  if (!error) throw engine::ArgumentError("LogException needs an exception.");
  if (engine::IsCancellation(error)) return;
  engine::log::Error("{}: {}", engine::TypeNameOf(error), engine::MessageOf(error));
  bool waits = TryEnqueuePending({}, error);
  Guarded([&] {
    if (!waits) Send({{}, error});
    // Told now even if the entry waits in the ring; the handover later goes to the crash reporter
    // alone.
    if (ErrorReports* errors = TheState().errors) errors->ReportUnhandledException(error);
  });
}

// Keys do not wait: they reach a connected reporter even before it has settled, and without one
// they are lost.
void CrashLogger::SetCustomKey(const std::string& key, const std::string& value) {
  Guarded([&] {
    if (CrashReporter* reporter = TheState().reporter) reporter->SetCustomKey(key, value);
  });
}

void CrashLogger::OnFirebaseInitialized(bool available) {
  State& s = TheState();
  int start, count;
  {
    std::lock_guard lock(s.mutex);
    if (s.settled) return;
    s.settled = true;
    start = s.start;
    count = s.count;
    s.start = s.count = 0;
  }
  // Once settled nobody else touches the ring.
  for (int i = 0; i < count; ++i) {
    // The exchange empties the slot even when the entry is dropped, so that the ring keeps no
    // exception alive. Sending happens without the lock, so a reporter that logs in turn does not
    // block on the mutex.
    Entry entry = std::exchange(s.pending[size_t((start + i) % kPendingCapacity)], {});
    if (available) Guarded([&] { Send(entry); });
  }
}

// Only the pointers are kept and nothing is deleted here; the services stay the caller's.
void CrashLogger::Connect(CrashReporter* reporter, ErrorReports* errors) {
  TheState().reporter = reporter;
  TheState().errors = errors;
}

bool CrashLogger::HasReporter() { return TheState().reporter != nullptr; }

void CrashLogger::Reset() {
  State& s = TheState();
  Connect(nullptr, nullptr);
  std::lock_guard lock(s.mutex);
  s.pending.fill({});
  s.start = s.count = 0;
  s.settled = false;
}

}  // namespace core
