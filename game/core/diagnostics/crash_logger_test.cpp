/*
 * Tests the crash logger with one fake that plays both outside services and a listener that
 * collects the console lines. The tests cover the handover of waiting entries, their loss when the
 * reporter is unavailable, and calls from several threads. The logger's state belongs to the whole
 * process, so the fixture resets it before and after each test.
 */
#include "game/core/diagnostics/crash_logger.h"

#include <gmock/gmock.h>

#include <thread>

#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/testing/expect_log.h"

namespace core {
namespace {

using testing::ElementsAre;

struct Outside : CrashReporter, ErrorReports {
  std::vector<std::string> reported, errors;
  // Makes only Log throw; the other methods go on recording.
  bool fails = false;
  void Log(const std::string& line) override {
    if (fails) throw engine::IoError("no network");
    reported.push_back(line);
  }
  void RecordException(const std::exception_ptr& error) override {
    // The "!" tells exceptions from plain lines in the same list.
    reported.push_back("!" + engine::MessageOf(error));
  }
  void SetCustomKey(const std::string& key, const std::string& value) override {
    reported.push_back(key + "=" + value);
  }
  void ReportError(const std::string& message) override { errors.push_back(message); }
  void ReportUnhandledException(const std::exception_ptr& error) override {
    errors.push_back("!" + engine::MessageOf(error));
  }
};

struct CrashLoggerTest : testing::Test {
  Outside outside;
  std::vector<std::string> console;
  // Declared after console and thus destroyed before it, since the callback writes into that
  // vector.
  engine::log::Listener listener{
      [this](engine::log::Level, std::string_view text) { console.emplace_back(text); }};
  CrashLoggerTest() {
    CrashLogger::Reset();
    CrashLogger::Connect(&outside, &outside);
  }
  // The logger holds plain pointers to outside, so they are cleared before that member goes.
  ~CrashLoggerTest() override { CrashLogger::Reset(); }
};

TEST_F(CrashLoggerTest, KeepsTheLatestEntriesForAReporterThatIsStillStarting) {
  engine::test::ExpectLog("IoError: broken");
  engine::test::ExpectLog("wrong");
  // 39 lines and one exception are 40 entries for 32 places: 1 to 8 fall out, and 9 is the oldest
  // left.
  for (int i = 1; i <= 39; ++i) CrashLogger::Log(std::to_string(i));
  CrashLogger::LogException(std::make_exception_ptr(engine::IoError("broken")));
  CrashLogger::LogError("wrong");
  CrashLogger::SetCustomKey("key", "at once");
  EXPECT_THAT(outside.reported, ElementsAre("key=at once"));
  // 39 lines, the exception and the error make 41; the key is not logged.
  EXPECT_EQ(console.size(), 41u);
  CrashLogger::OnFirebaseInitialized(true);
  // The repeated call must add nothing: the key and 32 entries make 33.
  CrashLogger::OnFirebaseInitialized(true);
  ASSERT_EQ(outside.reported.size(), 33u);
  EXPECT_EQ(outside.reported[1], "9");
  EXPECT_EQ(outside.reported[32], "!broken");
  EXPECT_THAT(outside.errors, ElementsAre("!broken", "wrong"));
  CrashLogger::Log("later");
  EXPECT_EQ(outside.reported.back(), "later");
}

TEST_F(CrashLoggerTest, DropsTheEntriesOfAReporterThatIsUnavailable) {
  CrashLogger::Log("lost");
  CrashLogger::OnFirebaseInitialized(false);
  EXPECT_TRUE(outside.reported.empty());
  outside.fails = true;
  CrashLogger::Log("the reporter's own failure stays inside");
  CrashLogger::LogException(std::make_exception_ptr(engine::Cancelled()));
  // Both lines reach the console although the reporter got neither; the cancellation shows up
  // nowhere.
  EXPECT_EQ(console.size(), 2u);
  EXPECT_TRUE(outside.errors.empty());
}

TEST_F(CrashLoggerTest, TakesReportsFromAllThreads) {
  std::vector<std::thread> threads;
  for (int t = 0; t < 4; ++t) {
    threads.emplace_back([] {
      for (int i = 0; i < 20; ++i) CrashLogger::Log("x");
    });
  }
  // All threads end before the handover, because later lines would go straight to the fake, whose
  // vector has no lock.
  for (std::thread& thread : threads) thread.join();
  CrashLogger::OnFirebaseInitialized(true);
  // 4 threads with 20 lines each make 80 entries, of which the ring keeps 32.
  EXPECT_EQ(outside.reported.size(), 32u);
}

}  // namespace
}  // namespace core
