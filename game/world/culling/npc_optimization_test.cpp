/*
 * Checks the level that one call of Optimize gives a fresh person, over a table of distances,
 * directions and states, with the default data and a ray distance of 100.
 */
#include <gtest/gtest.h>

#include "game/npc/people/people_fixture.h"
#include "game/world/culling/npc_optimization_handler.h"
#include "game/world/culling/npc_optimization_manager_data.h"

namespace world {
namespace {

using Level = npc::NpcOptimizationState;

TEST(NpcOptimizationTest, TheLevelFollowsDistanceAndDirection) {
  struct Case {
    const char* who;
    float ahead;  // m; below 0 behind
    bool drives, isDead;
    Level level;
  };
  npc::test::Yard yard;
  NpcOptimizationManagerData data;
  // At 30 m ahead a walker is past 8 m and gives medium, while a driver's limit is 40 m and gives
  // none. At 101 m the ray's reach is passed, so even a driver gets full. The officer's level is
  // left untouched.
  for (Case c :
       {Case{"worker", 5, false, false, Level::None}, Case{"worker", -5, false, false, Level::Medium},
        Case{"worker", 30, false, false, Level::Medium}, Case{"worker", 30, true, false, Level::None},
        Case{"worker", -15, false, false, Level::FullWithPuppet},
        Case{"worker", -45, false, false, Level::Full},
        Case{"worker", -45, true, false, Level::FullWithPuppet},
        Case{"worker", 101, true, false, Level::Full}, Case{"worker", -45, false, true, Level::Medium},
        Case{"officer", 101, false, false, Level::Undefined}}) {
    npc::HumanBotUnit& unit = yard.Spawn(c.who);
    if (c.isDead) unit.Kill();
    // The person stays put and the view is moved back, so a negative value puts it in front of
    // him.
    NpcOptimizationHandler::Optimize(unit, {{0, 0, -c.ahead}, engine::Vec3::Forward(), c.drives, 100}, data);
    EXPECT_EQ(unit.Optimization(), c.level) << c.who << " " << c.ahead;
    yard.people.Release(&unit);
  }
}

}  // namespace
}  // namespace world
