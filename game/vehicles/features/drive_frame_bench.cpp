// The work of each frame, without drawing, on a lap round Sunset Beach at up to 100 km/h with the radio on.

#include "engine/testing/bench.h"
#include "engine/testing/frame_times.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/testing/driver.h"
#include "game/vehicles/features/extras/vehicle_music_player.h"

namespace vehicles {
namespace {

ENGINE_BENCH(drive_frame) {
  engine::test::GameRun game;
  game::test::Walker walker(game);
  game::test::Driver driver(game, walker);
  engine::Node& car = driver.Park("units/comet", {-60, walker.Feet().y, 0}, 270);
  game.Seconds(0.5);
  driver.PutBeside(car);
  if (!driver.GetIn(car)) throw engine::InvalidOperation(driver.Where());
  car.Require<scene::IDamage>().SetImmortal(true);  // he gives way to nobody, and pushes through every queue
  scene::GamePlayHandler::Instance->Machine->SetPoliceEnabled(false);
  game.WaitFor("the radio",
               [] { return scene::GamePlayHandler::Instance->Find<VehicleMusicPlayer>()->IsPlayingMusic(); });

  engine::test::FrameTimes frames;
  if (!driver.Follow({{-100, 0}, {-100, 200}, {200, 200}, {200, -200}, {-100, -200}, {-100, 0}}, 100, 600)) {
    throw engine::InvalidOperation(driver.Where());
  }
  engine::test::Figure("drive_frame", frames.Median(), "ms");
  engine::test::Figure("drive_frame_p99", frames.Percentile(99), "ms");
}

}  // namespace
}  // namespace vehicles
