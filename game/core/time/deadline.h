#pragma once
// Stored times, after the device's clock has stood wrong: nothing stays locked longer than its own wait.
//
//   if (core::MendDeadline(record.opensAt, now, kWait)) storage.RequestFlush();
//   if (core::MendDeadline(record.takenAt, now)) storage.RequestFlush();  // nothing has happened later than now
//   if (core::MendStart(record.startedAt, record.startAhead, now)) storage.RequestFlush();

#include <algorithm>
#include <cstdint>
#include <utility>

namespace core {

// Moves a time that lies further ahead than its whole wait to the end of that wait, and says whether it did. All three
// in one unit.
constexpr bool MendDeadline(int64_t& time, int64_t now, int64_t wait = 0) {
  if (time <= now + wait) return false;
  time = now + wait;
  return true;
}

// For the start of what is over for good some days later. One that lies ahead counts from now on, but only until the clock
// has come there: it may be today's date that is wrong. `ahead` keeps it, 0 for none.
constexpr bool MendStart(int64_t& start, int64_t& ahead, int64_t now) {
  if (start > now) {
    ahead = std::max(ahead, start);
    start = now;
    return true;
  }
  if (ahead < 1 || ahead > now) return false;
  start = std::exchange(ahead, 0);
  return true;
}

}  // namespace core
