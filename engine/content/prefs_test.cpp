#include "engine/content/prefs.h"

#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <random>

#include "engine/base/errors.h"
#include "engine/content/folder_lock.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/temp_folder.h"

namespace engine {
namespace {

TEST(PreferencesTest, WhatIsCommittedIsThereAtTheNextStart) {
  test::TempFolder folder;
  {
    Preferences preferences(folder.Path());
    preferences.Set("money", int64_t(1) << 60);
    preferences.Set("name", "Jürgen \"J\"\n");
    preferences.Set("gone", int64_t(1));
    EXPECT_TRUE(preferences.Commit());
    preferences.Delete("gone");
    EXPECT_TRUE(preferences.Commit(true));
    preferences.Set("late", int64_t(1));
  }
  {
    Preferences preferences(folder.Path());
    EXPECT_EQ(preferences.GetInt("money"), int64_t(1) << 60);
    EXPECT_EQ(preferences.GetText("name"), "Jürgen \"J\"\n");
    EXPECT_EQ(preferences.GetInt("name", 7), 7);  // of another kind
    EXPECT_FALSE(preferences.Has("gone"));
    EXPECT_FALSE(preferences.Has("late"));
    preferences.DeleteAll();
    preferences.Commit();
  }
  EXPECT_FALSE(Preferences(folder.Path()).Has("money"));  // and the state before doesn't come back
}

TEST(PreferencesTest, ADamagedFileIsKeptAsideAndTheStateBeforeIsTaken) {
  for (const char* garbage : {"", "{", "[1]", "{\"level\":3,\"na",
                              "\x7f"
                              "ELF\x02\x01\x01"}) {
    test::TempFolder folder;
    Preferences first(folder.Path());
    for (int level : {1, 2}) {
      first.Set("level", int64_t(level));
      first.Commit();
    }
    test::WriteFile(folder / "preferences.json", garbage);
    Preferences second(folder.Path());
    EXPECT_EQ(second.GetInt("level"), 1) << garbage;
    EXPECT_EQ(test::ReadFile(folder / "preferences.damaged.json"), garbage);
    EXPECT_EQ(Preferences(folder.Path()).GetInt("level"), 1);  // also when nothing was written since
    second.Set("level", int64_t(5));
    EXPECT_TRUE(second.Commit());
    EXPECT_EQ(Preferences(folder.Path()).GetInt("level"), 5);
  }
}

TEST(PreferencesTest, TwoDamagedFilesAreBothKeptAndTheLossIsKnown) {
  test::TempFolder folder;
  EXPECT_FALSE(Preferences(folder.Path()).IsLost());
  test::WriteFile(folder / "preferences.json", "{");
  test::WriteFile(folder / "preferences.previous.json", "[");
  Preferences preferences(folder.Path());
  EXPECT_TRUE(preferences.IsLost());
  preferences.Set("level", int64_t(1));
  EXPECT_TRUE(preferences.Commit());
  preferences.Set("level", int64_t(2));
  EXPECT_TRUE(preferences.Commit());
  EXPECT_EQ(test::ReadFile(folder / "preferences.damaged.json"), "{");
  EXPECT_EQ(test::ReadFile(folder / "preferences.previous.damaged.json"), "[");
  EXPECT_FALSE(Preferences(folder.Path()).IsLost());
}

// A name too long for the system stands for a folder that nobody may enter: root may enter them all.
TEST(PreferencesTest, WhatCannotBeLookedAtIsNoNewGame) {
  EXPECT_THROW(Preferences("/tmp/" + std::string(300, 'x')), IoError);
}

TEST(PreferencesTest, AFullDiskLosesNothingThatWasThere) {
  test::ExpectLog("It will be tried again");
  test::TempFolder folder;
  Preferences preferences(folder.Path());
  preferences.Set("level", int64_t(1));
  ASSERT_TRUE(preferences.Commit());
  preferences.Set("diary", std::string(100000, 'x'));
  // No file may grow beyond this: writes fail half way, as they do on a full disk.
  rlimit before{};
  getrlimit(RLIMIT_FSIZE, &before);
  rlimit tight{20000, before.rlim_max};
  auto* handler = std::signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &tight);
  bool committed = preferences.Commit();
  setrlimit(RLIMIT_FSIZE, &before);
  std::signal(SIGXFSZ, handler);
  EXPECT_FALSE(committed);
  EXPECT_TRUE(preferences.IsDirty());
  EXPECT_EQ(Preferences(folder.Path()).GetInt("level"), 1);
  EXPECT_TRUE(preferences.Commit());
  EXPECT_EQ(Preferences(folder.Path()).GetText("diary").size(), 100000u);
}

// Writes without end; `done` counts the commits that have returned.
[[noreturn]] void WriteForEver(const std::string& folder, volatile int64_t* done) {
  Preferences preferences(folder);
  for (int64_t n = preferences.GetInt("n") + 1;; ++n) {
    preferences.Set("n", n);
    preferences.Set("text", std::string(size_t(n % 977) * 100, char('a' + n % 26)));
    if (!preferences.Commit(n % 8 == 0)) _exit(1);
    *done = n;
  }
}

// tools/kill runs this as often as you like.
TEST(PreferencesTest, AKillWhileItWritesLeavesTheOldOrTheNewState) {
  test::TempFolder folder;
  auto* done = static_cast<volatile int64_t*>(
      mmap(nullptr, sizeof(int64_t), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
  std::random_device random;
  for (int round = 0; round < 5; ++round) {
    pid_t child = fork();
    if (child == 0) WriteForEver(folder.Path(), done);
    ASSERT_GT(child, 0);
    usleep(5000 + random() % 20000);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    Preferences preferences(folder.Path());
    int64_t n = preferences.GetInt("n");
    EXPECT_TRUE(n == *done || n == *done + 1) << n << " after " << *done;
    if (n > 0) EXPECT_EQ(preferences.GetText("text"), std::string(size_t(n % 977) * 100, char('a' + n % 26)));
  }
  munmap(const_cast<int64_t*>(done), sizeof(int64_t));
}

TEST(PreferencesTest, AFileThatCannotBeOpenedIsNotTakenForADamagedOne) {
  test::TempFolder folder;
  test::WriteFile(folder / "preferences.json", R"({"money": 7})");
  // First, also because the sanitizers need a file of their own when they first meet a stream.
  ASSERT_EQ(Preferences(folder.Path()).GetInt("money"), 7);
  rlimit files{}, none{};
  getrlimit(RLIMIT_NOFILE, &files);  // rights would not stop root
  none.rlim_max = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &none);
  EXPECT_THROW(Preferences{folder.Path()}, IoError);
  setrlimit(RLIMIT_NOFILE, &files);
  EXPECT_EQ(Preferences(folder.Path()).GetInt("money"), 7);
}

TEST(PreferencesTest, ASecondGameIsKeptOutOfTheFolder) {
  test::TempFolder folder;
  {
    FolderLock first(folder.Path());
    EXPECT_THROW(FolderLock{folder.Path()}, IoError);
  }
  EXPECT_NO_THROW(FolderLock{folder.Path()});
}

}  // namespace
}  // namespace engine
