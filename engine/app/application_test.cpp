/*
 * Checks which addresses reach the opener, who hears of a failed one, and that a pause writes the
 * preferences. Each test starts its own TestEngine before it asks for TheApplication, and replaces
 * the opener where something might be opened, so no program is started.
 */
#include "engine/app/application.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/base/errors.h"
#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/test_engine.h"

namespace engine {
namespace {

TEST(ApplicationTest, OnlyPlainSecureAddressesLeaveTheGame) {
  test::TestEngine engine;
  std::vector<std::string> opened;
  TheApplication().opener = [&](const std::string& target) {
    opened.push_back(target);
    return true;
  };
  EXPECT_TRUE(TheApplication().OpenUrl("https://example.org/a?b=c&d=%20e"));
  for (const char* bad :
       {"http://example.org", "file:///etc/passwd", "https://", "--help", "", "HTTPS://example.org",
        "https://example.org/\n", "https://example.org/a b", "https://example.org/`id`"}) {
    EXPECT_FALSE(TheApplication().OpenUrl(bad)) << bad;
  }
  // The refused ones would show up here if they had reached the opener.
  EXPECT_EQ(opened, std::vector<std::string>{"https://example.org/a?b=c&d=%20e"});
}

TEST(ApplicationTest, APictureThatNoProgramShowsIsToldOf) {
  test::TestEngine engine;
  const std::string& folder = engine.Options().dataFolder;
  std::ofstream(folder + "/photo.png") << "a picture";
  TheApplication().opener = [](const std::string&) { return false; };
  std::string told;
  TheApplication().OnNotOpened.Add([&](const std::string& target) { told = target; });
  TheApplication().Share("Look!", "", folder + "/photo.png");
  // Share hands over the folder of the picture, so that is what is told.
  EXPECT_EQ(told, folder);
}

TEST(ApplicationTest, WhatWasSetIsOnTheDiskAfterAPause) {
  test::TestEngine engine;
  test::ExpectLog("InvalidOperation: and fail");
  int pauses = 0;
  TheApplication().OnPause.Add([&](bool paused) {
    pauses += paused;
    ThePreferences().Set("last", int64_t(7));  // a listener may still save
    throw InvalidOperation("and fail");
  });
  TheApplication().SetPaused(true);
  TheApplication().SetPaused(true);
  EXPECT_EQ(pauses, 1);
  // The listener's throw must not keep SetPaused from its commit.
  EXPECT_FALSE(ThePreferences().IsDirty());
  // A second Preferences reads the folder afresh, so the 7 must come from the disk.
  EXPECT_EQ(Preferences(engine.Options().dataFolder).GetInt("last"), 7);
}

}  // namespace
}  // namespace engine
