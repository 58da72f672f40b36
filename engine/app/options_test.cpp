/*
 * Checks Parse by what it makes of whole command lines, by the exact text of its errors, and by
 * the folder in which it finds the content. One case goes on to Run, with a picture that can't be
 * written, and expects it to throw.
 */
#include "engine/app/options.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/app/run.h"
#include "engine/base/errors.h"
#include "engine/testing/test_engine.h"

namespace engine {
namespace {

TEST(OptionsTest, TakesWhatMakesSense) {
  RunOptions run =
      RunOptions::Parse({"--off-screen", "--fast", "--size=640x360", "--quality", "Low", "--seed", "7",
                         "--picture", "3.5=b.png", "--picture=1=a=b.png", "--stop-after", "5"});
  EXPECT_FALSE(run.engine.hasWindow);
  EXPECT_TRUE(run.engine.draws);
  EXPECT_TRUE(run.engine.simulatedClock);
  EXPECT_EQ(std::pair(run.engine.width, run.engine.height), std::pair(640, 360));
  // Low is the first QualityLevel, so its number is 0.
  EXPECT_EQ(run.engine.quality, 0);
  EXPECT_EQ(run.engine.seed, 7u);
  ASSERT_EQ(run.pictures.size(), 2u);
  // Given as 3.5 and then 1, they come back sorted by time.
  EXPECT_EQ(run.pictures[0].file, "a=b.png");
  EXPECT_EQ(run.pictures[1].at, 3.5);
  EXPECT_EQ(run.stopAfter, 5);
}

TEST(OptionsTest, SaysWhatIsWrongWithWhichOption) {
  const std::pair<std::vector<std::string>, const char*> cases[] = {
      {{"--windowed"}, "There is no option --windowed; --help shows all."},
      {{"--size"}, "--size needs a value: WIDTHxHEIGHT."},
      {{"--size", "big"}, "--size: \"big\" should be a size such as 1280x720."},
      {{"--size", "1280x7"}, "--size: \"7\" is no number from 64 to 8192."},
      {{"--quality=best"}, "--quality: \"best\" is none of low, medium, high and ultra."},
      {{"--stop-after", "nan"}, "--stop-after: \"nan\" is no number from 0 to 1000000."},
      {{"--picture", "a.png"}, "--picture: \"a.png\" should be a moment and a file, such as 3.5=out/a.png."},
      {{"--fast=1"}, "--fast takes no value."},
      {{"--no-drawing", "--picture=1=a.png"}, "--picture needs drawing; leave out --no-drawing."},
      {{"--picture=6=a.png", "--stop-after=5"}, "--picture: a.png would come after the end of the run."},
  };
  for (auto& [arguments, expected] : cases) {
    try {
      RunOptions::Parse(arguments);
      // Reached when Parse doesn't throw; the case is reported and the next one still runs.
      ADD_FAILURE() << arguments[0] << " was taken";
    } catch (const ArgumentError& error) {
      EXPECT_STREQ(error.what(), expected);
    }
  }
}

TEST(OptionsTest, ARunWhosePictureCannotBeWrittenDoesNotBegin) {
  try {
    // /dev/null is no folder, so no file can be made below it, whoever runs this.
    engine::Run(RunOptions::Parse({"--picture=1=/dev/null/a.png"}));
    ADD_FAILURE() << "it has run";
  } catch (const IoError& error) {
    EXPECT_STREQ(error.what(), "--picture: /dev/null/a.png can't be written: Not a directory.");
  }
}

TEST(OptionsTest, FindsTheContentFromAnyFolder) {
  std::filesystem::path here = std::filesystem::current_path();
  // Away from the starting folder, the path has to come from where the program lies.
  std::filesystem::current_path("/");
  EXPECT_TRUE(std::filesystem::is_directory(RunOptions::Parse({}).engine.contentFolder));
  EXPECT_TRUE(std::filesystem::is_directory(test::TestEngine().Options().contentFolder));
  // The current folder belongs to the whole process, so later tests need the old one back.
  std::filesystem::current_path(here);
}

}  // namespace
}  // namespace engine
