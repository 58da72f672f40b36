#pragma once
// When something happened, in a record's list of fields. What no clock can have shown stands for now: after any damage a
// wait begins anew, and what he has had today he has had today.
//
//   core::SavedTime(a, "receivedAt", receivedAt);                  // Unix seconds; 0: never
//   core::SavedTime(a, "lastReset", lastReset, core::kLocalTicks);
//   core::SavedWait(a, "elapsedSeconds", elapsedSeconds);          // how long he has waited; nothing after damage
//   core::MendNever(a, lastReset, coinsToday > 0, core::kLocalTicks);   // behind the list: 0 can't be true beside these
//
// A time ahead of the clock may be true, for the clock may have stood wrong: MendDeadline. Until when he waits is an
// engine::LongWait, which MendDeadline brings back to his wait.

#include <cstdint>

#include "engine/data/field_rule.h"
#include "game/core/time/times.h"

namespace core {

struct SavedClock {
  int64_t first, last;  // what it can have shown
  int64_t (*now)();
};
constexpr int64_t kLastSecond = 100'000'000'000;  // some thousand years from now
constexpr int64_t kTicksTo1970 = 621'355'968 * int64_t(1'000'000'000);
constexpr int64_t kFirstTicks = kTicksTo1970 - TimeSpan::kDay;  // west of Greenwich
constexpr int64_t kLastTicks = kTicksTo1970 + kLastSecond * TimeSpan::kSecond;
inline constexpr SavedClock kUnixSeconds{1, kLastSecond, Times::UtcNowDateTimeSeconds};
inline constexpr SavedClock kUtcMidnights{1, kLastSecond, Times::UtcNowDateSeconds};  // Unix seconds
inline constexpr SavedClock kLocalDays{1, kLastSecond / Times::SecondsInDay, Times::NowDays};
inline constexpr SavedClock kUtcTicks{
    kFirstTicks, kLastTicks,
    [] { return kTicksTo1970 + Times::UtcNowDateTimeSeconds() * TimeSpan::kSecond; }};
inline constexpr SavedClock kLocalTicks{kFirstTicks, kLastTicks, [] { return DateTime::Now().ticks; }};
// The end of a wait: all of it is still ahead.
inline constexpr SavedClock kWaitsEnd{0, kLastSecond, [] { return kLastSecond; }};

template <class Archive, class Number>
void SavedTime(Archive& a, const char* name, Number& time, const SavedClock& clock = kUnixSeconds) {
  a(name, time, {.low = double(clock.first), .high = double(clock.last), .isUsedUpWhenLost = true});
  if (a.IsReading() && time == clock.last) time = Number(clock.now());
}

template <class Archive, class Number>
void MendNever(const Archive& a, Number& time, bool hasBeen, const SavedClock& clock = kUnixSeconds) {
  if (a.IsReading() && hasBeen && time == 0) time = Number(clock.now());
}

template <class Archive>
void SavedWait(Archive& a, const char* name, double& seconds) {
  constexpr double kMost = 1e9;
  a(name, seconds, {.low = 0, .high = kMost, .isUsedUpWhenLost = true});
  if (a.IsReading() && seconds == kMost) seconds = 0;
}

}  // namespace core
