#include "game/world/world_module.h"

#include <gtest/gtest.h>

#include "engine/base/errors.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/testing/game_run.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/player_machine.h"
#include "game/testing/walker.h"
#include "game/world/city/city.h"
#include "game/world/streaming/world_explorer.h"

namespace world {
namespace {

bool HasGround(Vec3 at) { return engine::ThePhysics().Raycast(at + Vec3::Up(), -Vec3::Up(), 2); }

TEST(WorldModuleTest, TheGroundFollowsThePlayerAndAPauseClearsWhatHeLeftBehind) {
  engine::test::GameRun game;
  game::test::Walker walker(game);
  WorldModule& module = *scene::GamePlayHandler::Instance->WorldModule;
  // Away from the race meeting, which keeps its ground.
  const Vec3 east(300, 0, -200), terminal(1100, 0, -1150);
  game.Seconds(6);
  EXPECT_TRUE(HasGround(east));
  EXPECT_FALSE(HasGround(terminal));

  walker.PutAt(terminal, 0);
  game.Seconds(26);
  EXPECT_NEAR(walker.Feet().y, 0, 0.1f);
  EXPECT_TRUE(HasGround(terminal + Vec3(0, 0, 450)));
  scene::GamePlayHandler::Instance->PlayerMachine->Pause(state::PlayerPauseType::Shop);
  game.Seconds(5);
  EXPECT_FALSE(HasGround(east));
  EXPECT_LE(module.GetExplorer().LoadedCells().Items().size(), 140u);
}

TEST(WorldModuleTest, APreloaderThatFailsStillEndsThePreload) {
  struct Broken : engine::Tracked, IPositionPreloader {
    engine::Task<> Preload(Vec3) override { throw engine::IoError("broken"); }
  } broken;
  engine::test::TestEngine engine;
  WorldModule module;
  module.AddPreloader(broken);
  int finished = 0;
  module.OnPreloadFinishedEvent.Add([&] { ++finished; });
  EXPECT_THROW(module.Preload({}).Result(), engine::IoError);
  EXPECT_EQ(finished, 1);
}

}  // namespace
}  // namespace world
