// A new player's first ten minutes, in the living city and by touches alone.

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/start/provider_container.h"
#include "game/player/player_handler.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/testing/saved_game.h"
#include "game/testing/story/follower.h"
#include "game/world/city/city.h"
#include "game/world/hiding/force_field_view.h"

namespace story {
namespace {

// Follows one player from a new game to the third mission won, with a deadline for each stage, and
// measures the longest time without a goal once welcome/goal is reached.
TEST(FirstMinutesTest, TipsMarkersAndTheLineLeadToTheFirstLantern) {
  engine::test::GameRun run;
  game::test::BeginAsNewPlayer();
  game::test::Follower player(run);
  auto now = [] { return engine::TheClock().UnscaledTime(); };
  // A limit is a time on the clock, not a length: with 240 and the clock at 70, PlayUntil gets 170
  // seconds. What one stage saves is left to the next.
  auto playUntil = [&](const std::function<bool()>& done, double limit) {
    return player.PlayUntil(done, limit - now());
  };
  int rewards = 0;
  // Counts only what is paid under a title that starts with mission_, so other income can't make
  // up the 500.
  scene::GamePlayHandler::Instance->PaycheckHandler->OnSoftTransactionEvent.Add(
      [&](const std::string& title, int amount) { rewards += title.starts_with("mission_") ? amount : 0; });

  int health = player.Player().GetHealth();
  ASSERT_TRUE(playUntil([&] { return player.Step() == "welcome/goal"; }, 90)) << player.Where();
  EXPECT_GE(player.Player().GetHealth(), health - 30);

  float lastGoal = now(), longestWait = 0;
  // While there is a goal, lastGoal follows the clock and the wait is 0; without one it grows. The
  // conditions below call it, so it looks as often as they are tested.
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

// The first mission is worth the first level, and that opens the pizzeria.
TEST(FirstMinutesTest, TheFirstMissionOpensTheKitchen) {
  engine::test::GameRun run;
  game::test::BeginAsNewPlayer();
  game::test::Follower player(run);
  auto& levels = *core::ProviderContainer::Instance->ProfileLevelingProvider;
  const engine::Vec3 kitchen = player.City().Find("door_pizzeria").position;
  // The text of a force field within 20 of the kitchen door; empty if there is none, or if it says
  // nothing.
  auto fieldText = [&] {
    for (auto* field : scene::GameObjects::GetSceneObjects<world::ForceFieldView>()) {
      if (engine::Vec3::Distance(field->GetNode().Position(), kitchen) < 20) return field->text->Text();
    }
    return std::string();
  };
  // Differs from the expected 0, so the check below also fails if the event never comes.
  float leftOver = -1;
  // Read at the moment of the new level: 0 shows that no experience is left beyond what the level
  // took.
  levels.OnLeveledEvent.Add([&] { leftOver = levels.GetExp(); });
  ASSERT_TRUE(player.PlayUntil([&] { return player.Step() == "welcome/goal"; }, 90)) << player.Where();
  EXPECT_NE(fieldText().find('2'), std::string::npos) << fieldText();
  ASSERT_TRUE(player.PlayUntil([&] { return engine::TheUi().FindElement("Toast/Go"); }, 400))
      << player.Where();
  EXPECT_EQ(player.MissionsWon(), 1);
  EXPECT_EQ(levels.GetLevel(), 2);
  EXPECT_EQ(leftOver, 0);

  run.Tap("Toast/Go");
  run.WaitForElement("LevelRewards/Levels");
  run.Tap("LevelRewards/Close");
  run.Seconds(1);
  EXPECT_EQ(fieldText(), "");
  game::test::Cook cook(run);
  cook.PutAtTheDoor();
  ASSERT_TRUE(cook.BeginWork() && cook.AwaitOrder());
}

}  // namespace
}  // namespace story
