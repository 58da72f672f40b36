/*
 * Sends two aircraft one after the other round the same loop in one running game, from getting in
 * to getting out. An assertion that fails ends the whole test, so the second flies only if the
 * first came through.
 */
#include "game/testing/vehicles/pilot.h"

#include <gtest/gtest.h>

#include "engine/scene/node.h"
#include "game/player/player_handler.h"
#include "game/testing/story/story_player.h"
#include "game/testing/street_watch.h"

namespace game::test {
namespace {

// On the beach, and out over the sea.
TEST(PilotTest, HeTakesOffFliesALoopAndLandsWithBothKinds) {
  engine::test::GameRun game;
  KeepStreetsEmpty();
  KeepStoryAway();
  Walker walker(game);
  Driver driver(game, walker);
  Pilot pilot(game, driver);
  // Unit, landing spot, and how many metres from it, on the map, he may come to a stand.
  const std::tuple<const char*, Vec3, float> flights[] = {{"units/pelican", {-146, 0, 280}, 80},
                                                          {"units/dragonfly", {-141, 0, 178}, 6}};
  for (auto [unit, spot, tolerance] : flights) {
    SCOPED_TRACE(unit);
    // Clear of the parking place, 8 m away.
    walker.PutAt({-138, 0.2f, 264}, 0);
    game.Seconds(1);
    engine::Node& aircraft = driver.Park(unit, {-146, 0.1f, 264}, 0);
    game.Seconds(1);
    driver.PutBeside(aircraft);
    ASSERT_TRUE(driver.GetIn(aircraft)) << driver.Where();
    ASSERT_TRUE(
        pilot.Follow({{-170, 40, 450}, {-320, 50, 400}, {-300, 40, 100}, {-146, 30, 60}, {-146, 22, 160}}))
        << pilot.Where();
    // For the first, the last point lies 120 m before the spot and 22 m up, a glide of some 10
    // degrees.
    ASSERT_TRUE(pilot.Land(spot)) << pilot.Where();
    EXPECT_LT((driver.Position() - spot).Flat().Length(), tolerance) << pilot.Where();
    ASSERT_TRUE(driver.GetOut()) << driver.Where();
  }
}

}  // namespace
}  // namespace game::test
