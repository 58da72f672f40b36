// street_life [SECONDS [SEED [X Z]]]: stands at the home's exit, or somewhere else, and tells how the city lived.

#include <fmt/core.h>

#include <cstdlib>

#include "game/npc/traffic/pedestrians_handler.h"
#include "game/npc/traffic/riders_handler.h"
#include "game/testing/street_watch.h"
#include "game/world/city/city.h"

int main(int count, char** words) {
  // Reads the word at an index of the command line, or takes the default if the line is shorter. A
  // word that is no number gives 0, as atof does.
  auto number = [&](int index, double otherwise) {
    return index < count ? std::atof(words[index]) : otherwise;
  };
  engine::test::GameRun game([&](engine::EngineOptions& options) { options.seed = uint64_t(number(2, 1)); });
  game::test::Walker walker(game);
  // X and Z count only as a pair; with X alone he stays where he began.
  if (count > 4) {
    engine::Vec2 at(float(number(3, 0)), float(number(4, 0)));
    // The height comes from the city's ground at that spot. The y of the flat vector holds Z.
    walker.PutAt({at.x, walker.City().GroundHeight(at), at.y}, 0);
  }
  game::test::StreetWatch watch(walker);
  watch.For(game, number(1, 300));

  // The first number of a row is what is there at the end; the others were gathered by the watch
  // over the whole time.
  fmt::print("pedestrians: {} now, {} at most, {} came near, {} frames in a wall\n",
             watch.pedestrians.Pedestrians().size(), watch.mostPedestrians, watch.peopleNearby.size(),
             watch.peopleInWalls);
  fmt::print(
      "traffic: {} now, {} at most, {} came near, {:.1f} % gliding, {} crashes, stood {:.0f} s at ({:.0f}, "
      "{:.0f})\n",
      watch.riders.Riders().size(), watch.mostRiders, watch.carsNearby.size(), watch.GlidingShare() * 100,
      watch.crashes, watch.longestStanding, watch.stoodAt.x, watch.stoodAt.z);
  fmt::print("parked: {} at most\n", watch.mostParked);
}
