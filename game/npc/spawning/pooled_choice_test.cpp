/*
 * Follows the pool's choice between red and blue cars while their stock changes; each step relies
 * on the cars that the earlier ones left out or waiting.
 */
#include "game/npc/spawning/pooled_choice.h"

#include "game/npc/spawning/spawning_fixture.h"

namespace npc {
namespace {

class PooledChoiceTest : public test::SpawningTest {
 protected:
  core::UnitSettings* Choose(core::UnitSettings& drawn) {
    return PreferPooled(&drawn, std::vector{&red, &blue}, cars);
  }
  CarUnit& Spawn(core::UnitSettings& kind) { return cars.PoolPrefab(&kind, {}, {}); }
};

TEST_F(PooledChoiceTest, NothingIsMadeWhileAnotherKindWaitsAndWhatIsMadeIsTheRarest) {
  CarUnit& first = Spawn(red);
  cars.Release(&first);
  EXPECT_EQ(Choose(blue), &blue) << "each kind is made once";
  Spawn(blue);
  EXPECT_EQ(Choose(blue), &red) << "it waits";
  Spawn(red);
  // One of each is out and none waits, so the tie goes to the drawn kind.
  EXPECT_EQ(Choose(blue), &blue) << "nothing waits, and both are as common";
  Spawn(blue);
  EXPECT_EQ(Choose(blue), &red) << "there are more blue ones";
  Spawn(blue);
  cars.Release(cars.Spawned().back());
  cars.Release(&first);
  // Red has 0 out, blue has 2.
  EXPECT_EQ(Choose(blue), &red) << "both wait, and no red one is about";
}

}  // namespace
}  // namespace npc
