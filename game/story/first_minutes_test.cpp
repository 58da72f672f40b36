// A new player's first ten minutes, in the living city and by touches alone.

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/testing/saved_game.h"
#include "game/testing/story/follower.h"

namespace story {
namespace {

TEST(FirstMinutesTest, TipsMarkersAndTheLineLeadToTheFirstLantern) {
  engine::test::GameRun run;
  game::test::BeginAsNewPlayer();
  game::test::Follower player(run);
  auto now = [] { return engine::TheClock().UnscaledTime(); };
  auto playUntil = [&](const std::function<bool()>& done, double limit) {
    return player.PlayUntil(done, limit - now());
  };
  int rewards = 0;
  scene::GamePlayHandler::Instance->PaycheckHandler->OnSoftTransactionEvent.Add(
      [&](const std::string& title, int amount) { rewards += title.starts_with("mission_") ? amount : 0; });

  int health = player.Player().GetHealth();
  ASSERT_TRUE(playUntil([&] { return player.Step() == "welcome/goal"; }, 90)) << player.Where();
  EXPECT_GE(player.Player().GetHealth(), health - 30);

  float lastGoal = now(), longestWait = 0;
  auto watchGoal = [&] {
    if (!player.Goal().empty()) lastGoal = now();
    longestWait = std::max(longestWait, now() - lastGoal);
  };
  ASSERT_TRUE(playUntil([&] { return watchGoal(), player.driver.Vehicle(); }, 240)) << player.Where();
  ASSERT_TRUE(playUntil([&] { return watchGoal(), player.MissionsWon() == 3; }, 600)) << player.Where();
  run.Seconds(5);
  EXPECT_EQ(rewards, 500);
  EXPECT_LT(longestWait, 8.1f);
}

}  // namespace
}  // namespace story
