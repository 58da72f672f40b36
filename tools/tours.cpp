// Lets players wander through the city, one minute each, and tells who got into trouble where:
//   tours [FIRST [COUNT]]     from this seed on; a single one is told step by step
//   tours traps               places that one can get into but not out of
// The tests take a few of these tours; run a thousand after changing the city or how one moves in it.

#include <fmt/core.h>

#include <chrono>
#include <cstdlib>

#include "engine/base/log.h"
#include "engine/physics/static_set.h"
#include "game/testing/tour.h"
#include "game/testing/traps.h"
#include "game/testing/walker.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/city_cell.h"

namespace {

int TellTraps() {
  engine::Engine engine({.dataFolder = "/tmp/city_traps", .simulatedClock = true});
  std::shared_ptr<const world::City> city = world::City::Make(engine::TheContent());
  world::ShapeStore shapes;
  std::vector<world::CellSolids> cells;
  for (float z = -300; z < 300; z += 100) {
    for (float x = -300; x < 300; x += 100) {
      cells.push_back(world::MakeSolids(*city, shapes, {x, z, x + 100, z + 100}));
      cells.back().colliders->Show();
    }
  }
  auto traps = game::test::FindTraps({-250, -230, 230, 230}, city->Find("home_exit").position,
                                     city->Plan().terrain.Land().seaSurface);
  for (const game::test::Trap& trap : traps) {
    fmt::print("{:6.1f} m2 at {:.1f} {:.1f} {:.1f}, from {:.1f} {:.1f} {:.1f}\n", trap.size, trap.at.x,
               trap.at.y, trap.at.z, trap.from.x, trap.from.y, trap.from.z);
  }
  fmt::print("{} traps\n", traps.size());
  return !traps.empty();
}

}  // namespace

int main(int count, char** arguments) {
  if (count > 1 && arguments[1] == std::string("traps")) return TellTraps();
  uint64_t first = count > 1 ? uint64_t(std::atoll(arguments[1])) : 1;
  int tours = count > 2 ? std::atoi(arguments[2]) : 1;
  engine::log::SetConsoleLevel(engine::log::Level::Error);
  int errors = 0, problems = 0;
  engine::log::Listener listener(
      [&](engine::log::Level level, std::string_view) { errors += level == engine::log::Level::Error; });
  engine::test::GameRun game;
  game::test::Walker walker(game);
  double distance = 0;
  game::test::TourReport hardest;
  auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < tours; ++i) {
    game::test::TourReport tour = game::test::Wander(walker, first + uint64_t(i), tours == 1);
    distance += tour.distance;
    if (!tour.problem.empty()) {
      ++problems;
      fmt::print("tour {} {} at {:.2f} {:.2f} {:.2f} after {:.0f} s\n", first + uint64_t(i), tour.problem,
                 tour.at.x, tour.at.y, tour.at.z, tour.seconds);
    }
    if (tour.held > hardest.held) hardest = tour;
    if (i % 50 == 49) fmt::print("... {} of {}, {} with trouble\n", i + 1, tours, problems);
    std::fflush(stdout);
  }
  double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  fmt::print("{} tours, {:.1f} km, {} with trouble, {} errors in the log; {:.2f} s each\n", tours,
             distance / 1000, problems, errors, seconds / tours);
  fmt::print("Hardest to get away from: {:.2f} {:.2f} {:.2f}, {:.1f} s\n", hardest.heldAt.x, hardest.heldAt.y,
             hardest.heldAt.z, hardest.held);
  return problems + errors > 0;
}
