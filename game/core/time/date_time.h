#pragma once
// Dates and spans of time as the game stores and shows them: in ticks of 100 nanoseconds.

#include <cstdint>
#include <string>
#include <string_view>

namespace core {

struct TimeSpan {
  static constexpr int64_t kSecond = 10'000'000, kMinute = 60 * kSecond, kHour = 60 * kMinute,
                           kDay = 24 * kHour;
  int64_t ticks = 0;

  static constexpr TimeSpan FromSeconds(int64_t seconds) { return {seconds * kSecond}; }
  // Parts of the span: 1 day and 2 hours have 1 and 2. Negative in a negative span.
  int Days() const { return int(ticks / kDay); }
  int Hours() const { return int(ticks / kHour % 24); }
  int Minutes() const { return int(ticks / kMinute % 60); }
  int Seconds() const { return int(ticks / kSecond % 60); }
  // The whole span in one unit.
  double TotalDays() const { return double(ticks) / double(kDay); }
  double TotalHours() const { return double(ticks) / double(kHour); }
  auto operator<=>(const TimeSpan&) const = default;
};

struct DateTime {
  enum class Kind { Unspecified, Utc, Local };
  int64_t ticks = 0;  // since the beginning of the year 1, on the clock that the kind names
  Kind kind = Kind::Unspecified;

  static DateTime Now();  // local
  static DateTime FromUnixSeconds(int64_t seconds, Kind kind);
  // One without a kind counts as local.
  int64_t UnixSeconds() const;
  DateTime Date() const { return {ticks - ticks % TimeSpan::kDay, kind}; }  // midnight before it
  TimeSpan operator-(const DateTime& earlier) const { return {ticks - earlier.ticks}; }
  bool operator==(const DateTime&) const = default;

  // Patterns: yyyy MM M dd d HH H mm ss fffffff; other letters stand for themselves. Two letters ask for two
  // digits, one takes one or two.
  std::string Text(std::string_view pattern) const;
  static bool Parse(std::string_view text, std::string_view pattern, DateTime& date);
};

}  // namespace core
