#include "game/player/hud/at_leisure.h"

#include <gtest/gtest.h>

#include "engine/scene/node.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/testing/driver.h"
#include "game/testing/story/story_player.h"
#include "game/testing/street_watch.h"

namespace player {
namespace {

struct QuietRun : engine::test::GameRun {
  QuietRun() { game::test::KeepStreetsEmpty(); }
};

TEST(AtLeisureTest, AWindowThatOpensByItselfWaitsUntilHeStandsInTheStreetWithNothingToDo) {
  QuietRun run;
  game::test::WithoutStory withoutStory;
  game::test::Walker he(run);
  game::test::Driver driver(run, he);
  const scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  run.Seconds(1);
  EXPECT_TRUE(IsAtLeisure(game));
  game.PlayerHandler->GetPlayerInputManager()->onFireInputDown();
  EXPECT_FALSE(IsAtLeisure(game)) << "he fights";
  run.Seconds(9);
  EXPECT_TRUE(IsAtLeisure(game));
  game.Machine->Wanted();
  EXPECT_FALSE(IsAtLeisure(game)) << "he is wanted";
  game.Machine->Vanish(true);
  run.Seconds(1);

  int opened = 0;
  engine::Node& car = driver.Park("units/marlin", {-100, 0, -60}, 0);
  run.Seconds(0.5);
  driver.PutBeside(car);
  ASSERT_TRUE(driver.GetIn(car)) << driver.Where();
  driver.Pedal("Gas");
  run.Seconds(2);
  OpenWhenNotBusy([&] { ++opened; });
  run.Seconds(1);
  EXPECT_EQ(opened, 0) << "he drives";
  ASSERT_TRUE(driver.GetOut()) << driver.Where();
  run.Seconds(2);
  EXPECT_EQ(opened, 1);
}

}  // namespace
}  // namespace player
