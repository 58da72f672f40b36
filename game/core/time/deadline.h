#pragma once
// Stored times, after the device's clock has stood wrong: nothing stays locked longer than its own wait.
//
//   if (core::MendDeadline(record.opensAt, now, kWait)) storage.RequestFlush();
//   if (core::MendDeadline(record.takenAt, now)) storage.RequestFlush();  // nothing has happened later than now

#include <cstdint>

namespace core {

// Moves a time that lies further ahead than its whole wait to the end of that wait, and says whether it did. All three
// in one unit.
constexpr bool MendDeadline(int64_t& time, int64_t now, int64_t wait = 0) {
  if (time <= now + wait) return false;
  time = now + wait;
  return true;
}

}  // namespace core
