#include "game/npc/spawning/pooled_choice.h"

#include <gtest/gtest.h>

#include "game/npc/people/people_fixture.h"

namespace npc::test {
namespace {

struct PooledChoiceTest : ::testing::Test, Yard {};

TEST_F(PooledChoiceTest, SomebodyWhoWaitsIsTakenBeforeASecondOfAKindIsMade) {
  const core::CharactersCatalog& catalog =
      *engine::TheContent().Find<core::CharactersCatalog>("catalogues/pedestrians");
  auto choose = [&](const char* drawn) {
    auto* kind = engine::TheContent().Find<core::UnitSettings>(drawn);
    return PreferPooled(kind, catalog, &core::CharacterInfo::npc, people)->Key();
  };
  HumanBotUnit &worker = Spawn("worker"), &nurse = Spawn("nurse", {5, 0, 0});
  EXPECT_EQ(choose("units/nurse"), "units/nurse") << "nobody waits";
  people.Release(&worker);
  EXPECT_EQ(choose("units/nurse"), "units/worker");
  EXPECT_EQ(choose("units/rocker"), "units/rocker") << "each kind is made once";
  people.Release(&nurse);
  EXPECT_EQ(choose("units/nurse"), "units/nurse");
}

}  // namespace
}  // namespace npc::test
