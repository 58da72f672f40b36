#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/testing/bench.h"
#include "engine/testing/game_run.h"
#include "game/story/missions/cast/mission_enemies_controller.h"
#include "game/story/missions/cast/mission_vehicles_controller.h"
#include "game/story/missions/kinds/vehicle_missions.h"
#include "game/story/missions/mission_factory.h"
#include "game/testing/background_work.h"
#include "game/testing/story/story_player.h"
#include "game/testing/street_watch.h"

namespace story {
namespace {

// The longest frame while a step brings five enemies and three vans.
ENGINE_BENCH(mission_start) {
  engine::test::GameRun run;
  game::test::KeepStreetsEmpty();
  game::test::KeepStoryAway();
  game::test::StoryPlayer player(run);
  player.PutAt({100, 0, -220}, 180);
  game::test::FinishBackgroundWork({100, 0, -220});
  run.Seconds(5);
  auto& vans = *engine::TheContent().Find<MissionExplodeVehicleData>("missions/m8_vans");
  vans.guards.push_back(vans.guards[0]);
  vans.guards.push_back(vans.guards[1]);

  std::shared_ptr<IMission> step = player.Context().MissionFactory.Create(vans);
  double longest = 0;
  for (int frame = 0; frame < 60; ++frame) {
    longest = std::max(longest, engine::test::MillisecondsOnce([&] {
                         if (frame == 0) step->Start();
                         run.engine.Frames(1, 1 / 60.0);
                       }));
  }
  run.WaitFor(
      "five enemies and three vans",
      [&] {
        return player.Context().EnemiesController.GetEnemies().size() == 5 &&
               player.Context().VehiclesController.GetVehicles().size() == 3;
      },
      0);
  engine::test::Figure("mission_start", longest, "ms");
}

}  // namespace
}  // namespace story
