#pragma once
// Writes the storages that asked for it, together and about a second after the first request, so that a burst
// of changes costs one write per storage and one commit of the preferences store. One for the whole process.

#include <functional>

namespace state {

class AnyStorage;

class StorageSaveScheduler {
 public:
  using Write = std::function<void()>;
  static constexpr double SaveInterval = 1.0;  // seconds of real time

  // A later request for the same storage replaces the earlier one and does not move the deadline.
  static void Request(AnyStorage& storage, Write write);
  static void Cancel(AnyStorage& storage);
  // Every frame: writes what is due, and commits what was saved or set without a flush.
  static void Update();
  // Writes all that is pending and commits the preferences store. A write that fails is logged and asked for
  // again.
  static void Flush();
  // Flushes only when a write is pending.
  static void FlushPending();
  // For pause, focus loss and quit: flushes what is pending, then waits until all that was ever set is on the
  // device.
  static void FlushToDisk();
  static bool IsPending(const AnyStorage& storage);
  static void Reset();

 private:
  struct PendingWrites;
  static PendingWrites& State();
};

}  // namespace state
