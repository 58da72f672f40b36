#include "game/core/time/date_time.h"

#include <fmt/format.h>

#include <chrono>

#include "engine/base/clock.h"
#include "engine/engine.h"

namespace core {
namespace {

constexpr int64_t kDaysTo1970 = 719162, kUnixStart = kDaysTo1970 * TimeSpan::kDay;

std::chrono::sys_days DayOf(int64_t ticks) {
  return std::chrono::sys_days(std::chrono::days(ticks / TimeSpan::kDay - kDaysTo1970));
}

// The run of equal letters at the front of the pattern.
std::string_view TakeToken(std::string_view& pattern) {
  size_t length = 1;
  while (length < pattern.size() && pattern[length] == pattern[0]) ++length;
  std::string_view token = pattern.substr(0, length);
  pattern.remove_prefix(length);
  return token;
}

bool TakeNumber(std::string_view& text, size_t fewest, size_t most, int& number) {
  size_t digits = 0;
  number = 0;
  while (digits < most && digits < text.size() && text[digits] >= '0' && text[digits] <= '9') {
    number = number * 10 + (text[digits++] - '0');
  }
  text.remove_prefix(digits);
  return digits >= fewest;
}

}  // namespace

DateTime DateTime::Now() {
  const engine::Clock& clock = engine::TheClock();
  int64_t milliseconds = clock.UnixMilliseconds() + clock.LocalOffsetSeconds() * 1000LL;
  return {kUnixStart + milliseconds * (TimeSpan::kSecond / 1000), Kind::Local};
}

DateTime DateTime::FromUnixSeconds(int64_t seconds, Kind kind) {
  if (kind != Kind::Utc) seconds += engine::TheClock().LocalOffsetSeconds(seconds);
  return {kUnixStart + seconds * TimeSpan::kSecond, kind};
}

int64_t DateTime::UnixSeconds() const {
  int64_t seconds = (ticks - kUnixStart) / TimeSpan::kSecond;
  if (kind == Kind::Utc) return seconds;
  const engine::Clock& clock = engine::TheClock();
  return seconds - clock.LocalOffsetSeconds(seconds - clock.LocalOffsetSeconds(seconds));
}

std::string DateTime::Text(std::string_view pattern) const {
  std::chrono::year_month_day day(DayOf(ticks));
  std::string text;
  while (!pattern.empty()) {
    std::string_view token = TakeToken(pattern);
    int64_t number = 0;
    switch (token[0]) {
      case 'y':
        number = int(day.year());
        break;
      case 'M':
        number = unsigned(day.month());
        break;
      case 'd':
        number = unsigned(day.day());
        break;
      case 'H':
        number = ticks / TimeSpan::kHour % 24;
        break;
      case 'm':
        number = ticks / TimeSpan::kMinute % 60;
        break;
      case 's':
        number = ticks / TimeSpan::kSecond % 60;
        break;
      case 'f':
        number = ticks % TimeSpan::kSecond;
        break;
      default:
        text += token;
        continue;
    }
    text += fmt::format("{:0{}}", number, token.size());
  }
  return text;
}

bool DateTime::Parse(std::string_view text, std::string_view pattern, DateTime& date) {
  int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0, fraction = 0;
  while (!pattern.empty()) {
    std::string_view token = TakeToken(pattern);
    size_t fewest = token.size(), most = std::max<size_t>(fewest, 2);
    bool fits = true;
    switch (token[0]) {
      case 'y':
        fits = TakeNumber(text, fewest, fewest, year);
        break;
      case 'M':
        fits = TakeNumber(text, fewest, most, month);
        break;
      case 'd':
        fits = TakeNumber(text, fewest, most, day);
        break;
      case 'H':
        fits = TakeNumber(text, fewest, most, hour);
        break;
      case 'm':
        fits = TakeNumber(text, fewest, most, minute);
        break;
      case 's':
        fits = TakeNumber(text, fewest, most, second);
        break;
      case 'f':
        fits = TakeNumber(text, fewest, fewest, fraction);
        break;
      default:
        fits = text.starts_with(token);
        if (fits) text.remove_prefix(token.size());
    }
    if (!fits) return false;
  }
  std::chrono::year_month_day all{std::chrono::year(year), std::chrono::month(unsigned(month)),
                                  std::chrono::day(unsigned(day))};
  if (!text.empty() || year < 1 || !all.ok() || hour > 23 || minute > 59 || second > 59) return false;
  int64_t days = std::chrono::sys_days(all).time_since_epoch().count();
  date = {kUnixStart + days * TimeSpan::kDay + hour * TimeSpan::kHour + minute * TimeSpan::kMinute +
              second * TimeSpan::kSecond + fraction,
          Kind::Unspecified};
  return true;
}

}  // namespace core
