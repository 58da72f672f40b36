// The game as a player meets it, from the first picture on.

#include <gtest/gtest.h>

#include "engine/app/application.h"
#include "engine/testing/game_run.h"

namespace scene {
namespace {

TEST(WholeGameTest, OpensInTheMenuEachTime) {
  engine::test::GameRun game;
  game.WaitForScene("MainMenu", 15);
  game.WaitForElement("Menu");
  game.Restart();
  game.WaitForScene("MainMenu", 15);
  game.Seconds(5);
  EXPECT_FALSE(engine::TheApplication().IsQuitting());
}

}  // namespace
}  // namespace scene
