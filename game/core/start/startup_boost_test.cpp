#include "game/core/start/startup_boost.h"

#include <gtest/gtest.h>

#include "engine/app/application.h"
#include "engine/engine.h"
#include "engine/testing/temp_folder.h"

namespace core {
namespace {

struct StartupBoostTest : testing::Test {
  engine::test::TempFolder folder;
  engine::Engine running{{.dataFolder = folder.Path(), .simulatedClock = true}};
  engine::Performance& now = engine::TheApplication().performance;
  StartupBoostTest() {
    now.frameRate = 30;
    now.vSync = 2;
    StartupBoost::Begin();
  }
};

TEST_F(StartupBoostTest, GivesThePlayersSettingsBack) {
  EXPECT_EQ(now.frameRate, 60);
  EXPECT_EQ(now.vSync, 0);
  StartupBoost::End();
  EXPECT_EQ(now.frameRate, 30);
  EXPECT_EQ(now.vSync, 2);
  EXPECT_EQ(now.loading, engine::LoadingPriority::BelowNormal);
}

TEST_F(StartupBoostTest, HonoursWhatWasAskedMeanwhile) {
  StartupBoost::SetTargetFrameRate(45);
  now.loading = engine::LoadingPriority::High;
  EXPECT_EQ(now.frameRate, 60);
  StartupBoost::End();
  StartupBoost::End();
  EXPECT_EQ(now.frameRate, 45);
  EXPECT_EQ(now.loading, engine::LoadingPriority::High);
}

TEST_F(StartupBoostTest, EndsByItselfEvenInAPause) {
  for (int i = 0; i < 21; ++i) running.Frame(1);
  EXPECT_FALSE(StartupBoost::IsActive());
  EXPECT_EQ(now.frameRate, 30);
}

}  // namespace
}  // namespace core
