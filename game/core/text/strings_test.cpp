#include "game/core/text/strings.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/content/prefs.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/test_engine.h"
#include "game/core/text/composite_format.h"
#include "game/core/text/word_ids.h"
#include "game/core/time/times.h"

namespace core {
namespace {

constexpr TimeSpan Span(int days, int hours, int minutes, int seconds) {
  return TimeSpan::FromSeconds(((days * 24LL + hours) * 60 + minutes) * 60 + seconds);
}

struct StringsTest : testing::Test {
  engine::test::TestEngine running;
};

TEST_F(StringsTest, WritesNumbersAndTimes) {
  EXPECT_EQ(Strings::FormatTime(-5, 7), "-5:07");
  EXPECT_EQ(Format("{0:F2} {1:F2}", {1.005, 1.0049}), "1.01 1.00");
  const std::pair<std::string, std::string> cases[] = {
      {Strings::FormatMoney(0, true), "$0"},
      {Strings::FormatMoney(5, true), "+$5"},
      {Strings::FormatMoney(-5, true), "-$5"},
      {Strings::FormatMoney(INT32_MIN), "-$2,147,483,648"},
      {Strings::FormatAmountSigned(0), "+0"},
      {Strings::FormatMoneyShort(999), "$999"},
      {Strings::FormatMoneyShort(1050), "$1k"},
      {Strings::FormatMoneyShort(-1999), "-$1.9k"},
      {Strings::FormatMoneyShort(999999, true), "+$999.9k"},
      {Strings::FormatMoneyShort(1500000), "$1.5m"},
      {Strings::FormatMoneyShort(INT32_MAX), "$2.1b"},
      {Strings::GetPositiveSignedCount(1000), "+1,000"},
      {Strings::GetRemainingTimeHms(Span(1, 2, 3, 4)), "26:03:04"},
      {Strings::GetRemainingTimeMS(Span(1, 2, 3, 4)), "03:04"},
      {Strings::GetRemainingTimeMS(59.9f), "00:59"},
      {Strings::GetRemainingTimeMS(3600.0f), "60:00"},
      {Strings::GetShortTimer(Span(0, 23, 59, 0)), "23h 59m"},
      {Strings::GetShortTimer(Span(1, 0, 0, 0)), "01d 00h"},
      {Strings::GetXp(3, 10), "3/10 XP"},
      {Strings::GetTitleWithCounter(WordIDs::done, 3, 2), "Done <color=yellow>3/2</color>"},
      {Strings::GetTitleWithCounter(WordIDs::done, 2, 2), "Done <color=green>2/2</color>"},
      {Strings::GetDatesPeriod("01-02-2025 10:00:00", "soon"), "01/02/2025 - soon"},
      {Strings::CapitalizeFirstLetter("über"), "Über"},
      {Strings::CapitalizeFirstLetter("ñu"), "Ñu"},
      {Strings::CapitalizeFirstLetter("şehir"), "Şehir"},
      {Strings::CapitalizeFirstLetter("ярд"), "Ярд"},
      {Strings::CapitalizeFirstLetter("ёж"), "Ёж"},
      {Strings::CapitalizeFirstLetter("ß"), "ß"},
      {Strings::GetRandomString(0), ""},
  };
  for (auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

TEST_F(StringsTest, ClientIdNamesTheInstallation) {
  engine::ThePreferences().Set("key", "abc");
  std::string id = Strings::GetRandomClientId();
  EXPECT_EQ(id.size(), 9u);
  EXPECT_EQ(id.substr(5), "_abc");
}

TEST_F(StringsTest, DatesComeBackAsTheyWere) {
  engine::TheClock().Simulate(1'740'817'800, 3600);  // 2025-03-01 08:30 in UTC
  DateTime now = DateTime::Now();
  EXPECT_EQ(Times::SerializeDateTime(now), "2025-03-01T09:30:00.0000000+01:00");
  DateTime utc = DateTime::FromUnixSeconds(1'740'817'800, DateTime::Kind::Utc);
  for (DateTime date : {now, utc, DateTime{now.ticks + 1234567, DateTime::Kind::Unspecified}}) {
    EXPECT_EQ(Times::UnSerializeDateTime(Times::SerializeDateTime(date)), date);
  }
  EXPECT_EQ(Times::UnSerializeDateTime("2025-03-01T10:30:00.0000000+02:00"), now);
  EXPECT_EQ(Times::UnSerializeDateTime("15.3.2024 9:05:00").Text("yyyy-MM-dd HH:mm:ss"),
            "2024-03-15 09:05:00");
  EXPECT_EQ(Times::UnSerializeDateTime("3/15/2024").Text("yyyy-MM-dd"), "2024-03-15");
  EXPECT_EQ(Times::UnSerializeDateTime(" "), now);
  engine::test::ExpectLog("is not a date");
  EXPECT_EQ(Times::UnSerializeDateTime("31.2.2024 9:05:00"), now);
  EXPECT_EQ(Times::NowDateSeconds(), 1'740'783'600);
  EXPECT_EQ(Times::GetElapsed(0), 0);
  EXPECT_EQ(Times::GetElapsed(1'740'817'000), 800);
}

}  // namespace
}  // namespace core
