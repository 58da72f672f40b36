#include "game/core/time/times.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "game/core/diagnostics/crash_logger.h"

namespace core {
namespace {

constexpr const char* kRoundTrip = "yyyy-MM-ddTHH:mm:ss.fffffff";
constexpr const char* kLegacyFormats[] = {"dd.MM.yyyy HH:mm:ss", "d.MM.yyyy HH:mm:ss", "dd.M.yyyy HH:mm:ss",
                                          "d.M.yyyy HH:mm:ss",   "dd.MM.yyyy H:mm:ss", "d.M.yyyy H:mm:ss"};
constexpr const char* kCommonFormats[] = {
    "yyyy-MM-ddTHH:mm:ss", "yyyy-M-d H:mm:ss", "yyyy-M-d H:mm", "yyyy-M-d", "yyyy/M/d H:mm:ss", "yyyy/M/d",
    "M/d/yyyy H:mm:ss",    "M/d/yyyy H:mm",    "M/d/yyyy"};

constexpr int64_t kMinute = 60;

// Takes "Z" or "+01:00" off the end. False when neither stands there.
bool TakeZone(std::string& text, int64_t& offset) {
  if (text.ends_with('Z')) {
    text.pop_back();
    offset = 0;
    return true;
  }
  if (text.size() < 7) return false;
  std::string_view end = std::string_view(text).substr(text.size() - 6);
  DateTime zone;
  if ((end[0] != '+' && end[0] != '-') || !DateTime::Parse(end.substr(1), "HH:mm", zone)) return false;
  offset = zone.ticks / TimeSpan::kSecond * (end[0] == '-' ? -1 : 1);
  text.resize(text.size() - 6);
  return true;
}

// A text with an offset gives the local time of that moment.
bool ParseWithZone(std::string text, const char* pattern, DateTime& date) {
  bool isUtc = text.ends_with('Z');
  int64_t offset = 0;
  bool hasZone = TakeZone(text, offset);
  if (!DateTime::Parse(text, pattern, date)) return false;
  if (!hasZone) return true;
  date.kind = DateTime::Kind::Utc;
  if (isUtc) return true;
  date.ticks -= offset * TimeSpan::kSecond;
  date.ticks += engine::TheClock().LocalOffsetSeconds(date.UnixSeconds()) * TimeSpan::kSecond;
  date.kind = DateTime::Kind::Local;
  return true;
}

}  // namespace

int64_t Times::UtcNowDateTimeSeconds() { return engine::TheClock().UnixSeconds(); }
// 0 stands for never, also while a clock begins anew in 1970.
int64_t Times::NowDateSeconds() { return std::max<int64_t>(1, DateTime::Now().Date().UnixSeconds()); }
int64_t Times::NowDays() {
  constexpr int64_t kDaysTo1970 = 719162;
  return DateTime::Now().ticks / TimeSpan::kDay - kDaysTo1970;
}
int64_t Times::UtcNowDateSeconds() {
  DateTime date = DateTime::FromUnixSeconds(UtcNowDateTimeSeconds(), DateTime::Kind::Utc).Date();
  date.kind = DateTime::Kind::Local;
  return date.UnixSeconds();
}

int64_t Times::GetElapsed(int64_t previous) { return GetElapsed(previous, UtcNowDateTimeSeconds()); }
int64_t Times::GetElapsed(int64_t previous, int64_t current) { return previous < 1 ? 0 : current - previous; }
int Times::DaysToSeconds(int days) {
  int64_t seconds = int64_t(days) * SecondsInDay;
  return int(std::clamp<int64_t>(seconds, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}
int64_t Times::GetRemainingSecondsFromStartToLastDay(int64_t startTimestamp, int days) {
  return DaysToSeconds(days) - GetElapsed(startTimestamp);
}

std::string Times::SerializeDateTime(const DateTime& date) {
  std::string text = date.Text(kRoundTrip);
  if (date.kind == DateTime::Kind::Utc) return text + 'Z';
  if (date.kind == DateTime::Kind::Unspecified) return text;
  int64_t offset = engine::TheClock().LocalOffsetSeconds(date.UnixSeconds()) / kMinute;
  return text +
         fmt::format("{}{:02}:{:02}", offset < 0 ? '-' : '+', std::abs(offset) / 60, std::abs(offset) % 60);
}

DateTime Times::UnSerializeDateTime(const std::string& text) {
  if (text.find_first_not_of(" \t\r\n") == std::string::npos) return DateTime::Now();
  DateTime date;
  if (TryParseDateTime(text, date)) return date;
  engine::log::Info("{}", text);
  CrashLogger::LogException(std::make_exception_ptr(engine::FormatError("\"" + text + "\" is not a date.")));
  return DateTime::Now();
}

bool Times::TryParseDateTime(const std::string& text, DateTime& date) {
  auto fits = [&](const char* pattern) { return DateTime::Parse(text, pattern, date); };
  auto fitsWithZone = [&](const char* pattern) { return ParseWithZone(text, pattern, date); };
  return ParseWithZone(text, kRoundTrip, date) || std::ranges::any_of(kLegacyFormats, fits) ||
         std::ranges::any_of(kCommonFormats, fitsWithZone);
}

}  // namespace core
