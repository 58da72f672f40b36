// What it costs to cross the whole map at 30 m/s, without drawing: by road from the Cape to the Terminal, then through the
// air along the east coast and back to the beach.

#include <fmt/core.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/app/application.h"
#include "engine/base/errors.h"
#include "engine/physics/physics.h"
#include "engine/testing/bench.h"
#include "engine/testing/game_run.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/street_ready.h"
#include "game/testing/walker.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/city_cell.h"

namespace world {
namespace {

constexpr double kFrame = 1 / 60.0;
constexpr float kSpeed = 30;  // m/s

double ResidentMegabytes() { return double(engine::TheApplication().Memory().allocated) / (1 << 20); }

// Carries the player along the route; the milliseconds of each frame. Throws where there is no ground below him.
std::vector<double> Travel(engine::test::GameRun& game, const std::vector<Vec3>& route) {
  std::vector<double> frames;
  Vec3 at = route.front();
  for (Vec3 next : route) {
    while (at != next) {
      at = Vec3::MoveTowards(at, next, kSpeed * float(kFrame));
      scene::GamePlayHandler::Instance->PlayerHandler->Teleport(at + Vec3(0, 4, 0), Quat());
      if (!engine::ThePhysics().Raycast(at + Vec3::Up(), -Vec3::Up(), 200,
                                        engine::MaskOf(LayerOf(PartLayer::Ground)))) {
        throw engine::InvalidOperation(fmt::format("There is no ground below ({}, {}).", at.x, at.z));
      }
      frames.push_back(engine::test::MillisecondsOnce([&] { game.engine.Frames(1, kFrame); }));
      std::this_thread::sleep_for(
          std::chrono::milliseconds(2));  // the workers get less time than in a real frame
    }
  }
  return frames;
}

ENGINE_BENCH(map_drive) {
  // On the real clock: a simulated one would count the workers' time into the frames.
  engine::test::GameRun game([](engine::EngineOptions& options) { options.simulatedClock = false; });
  game.WaitFor("the street", [] {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    return ::game::test::IsStreetReady();
  });
  const City& city = game::test::Walker(game).City();
  const double atStart = ResidentMegabytes();

  const RoadRules roads{.tags = 1u << kRoadTag};
  std::vector<Vec3> route = city.Roads().FindPath(city.Find("home_exit").position, {850, 15, 240}, roads);
  std::ranges::copy(city.Roads().FindPath(route.back(), {900, 0, -1200}, roads), std::back_inserter(route));
  std::vector<double> frames = Travel(game, route);
  engine::test::Figure("map_drive_frame_p99", engine::test::Percentile(frames, 99), "ms");
  engine::test::Figure("map_drive_frame_worst", std::ranges::max(frames), "ms");

  Travel(game, {route.back(), {1300, 110, -900}, {1300, 110, 400}, {-200, 110, 400}, {-200, 110, -1200}});
  engine::test::Figure("map_memory", ResidentMegabytes(), "MB");
  engine::test::Figure("map_memory_growth", ResidentMegabytes() - atStart, "MB");
}

}  // namespace
}  // namespace world
