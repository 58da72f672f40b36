#include "engine/testing/expect_log.h"

#include <gtest/gtest.h>

#include <mutex>
#include <optional>
#include <vector>

#include "engine/base/log.h"

namespace engine::test {
namespace {

constexpr int kShown = 10;

struct Expected {
  std::string part;
  bool many = false, came = false;
};

class LogCheck : public ::testing::EmptyTestEventListener {
 public:
  void Expect(Expected expected) {
    std::lock_guard lock(_mutex);
    _expected.push_back(std::move(expected));
  }

 private:
  void OnTestStart(const ::testing::TestInfo&) override {
    _expected.clear();
    _errors.clear();
    _listener.emplace([this](log::Level level, std::string_view text) {
      std::lock_guard lock(_mutex);
      if (level == log::Level::Error) _errors.emplace_back(text);
    });
  }
  void OnTestEnd(const ::testing::TestInfo&) override {
    _listener.reset();
    // An error may be logged before the test says that it expects it.
    int unexpected = 0;
    for (const std::string& error : _errors) {
      bool found = false;
      for (Expected& expected : _expected) {
        if ((expected.came && !expected.many) || error.find(expected.part) == std::string::npos) continue;
        expected.came = found = true;
        break;
      }
      if (!found && ++unexpected <= kShown) ADD_FAILURE() << "Unexpected error in the log: " << error;
    }
    if (unexpected > kShown) ADD_FAILURE() << "... and " << unexpected - kShown << " more such errors.";
    for (const Expected& expected : _expected) {
      if (!expected.came) ADD_FAILURE() << "This error never came to the log: " << expected.part;
    }
  }

  std::mutex _mutex;
  std::vector<Expected> _expected;
  std::vector<std::string> _errors;
  std::optional<log::Listener> _listener;
};

// Owned by the test program's list of listeners.
LogCheck& TheCheck() {
  static auto* check = [] {
    auto* made = new LogCheck;
    ::testing::UnitTest::GetInstance()->listeners().Append(made);
    return made;
  }();
  return *check;
}
// What is wrong stands on the console; the rest would bury it.
[[maybe_unused]] const bool isInstalled = (TheCheck(), log::SetConsoleLevel(log::Level::Warning), true);

}  // namespace

void ExpectLog(const std::string& part) { TheCheck().Expect({part}); }
void ExpectLogs(const std::string& part) { TheCheck().Expect({part, true}); }

}  // namespace engine::test
