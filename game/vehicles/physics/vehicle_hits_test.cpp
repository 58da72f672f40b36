// What it costs to stand in the way of a vehicle.

#include <gtest/gtest.h>

#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/testing/vehicles/hit_trial.h"

namespace vehicles::test {
namespace {

// Bounds the harm from both sides for passers-by and the player, then checks that harder hits
// kill. One trial serves all cases, so the wanted level adds up over them and the order matters.
TEST(VehicleHitsTest, ACreepingCarShovesAndAFastOneKills) {
  struct Case {
    const char* vehicle;
    float kmh;
    bool isPlayer;
    int least, most;  // points of the 100 that he has
  };
  ::engine::test::GameRun run;
  HitTrial trial(run);
  const auto& wanted = scene::GamePlayHandler::Instance->Machine->WantedState;
  // The same car at 30 km/h may cost the player 25 to 50 points, while 18 km/h may already cost a
  // passer-by 30 to 80.
  for (const Case& c :
       {Case{"marlin", 5, false, 0, 0}, Case{"marlin", 18, false, 30, 80}, Case{"scooter", 30, false, 20, 80},
        Case{"marlin", 5, true, 0, 0}, Case{"marlin", 30, true, 25, 50}, Case{"marlin", 60, true, 75, 95}}) {
    const std::string unit = std::string("units/") + c.vehicle;
    const HitTrial::Harm harm = c.isPlayer ? trial.HitPlayer(unit, c.kmh) : trial.HitPasserBy(unit, c.kmh);
    SCOPED_TRACE(::testing::Message() << c.vehicle << " at " << c.kmh << " km/h, player: " << c.isPlayer);
    EXPECT_GE(harm.points, c.least);
    EXPECT_LE(harm.points, c.most);
  }
  // Must come before the deadly hits below, which are expected to raise the level.
  EXPECT_EQ(wanted.Level(), 0) << "nobody has died";
  EXPECT_TRUE(trial.HitPasserBy("units/lorry", 18).dies);
  EXPECT_TRUE(trial.HitPasserBy("units/marlin", 32).dies);
  EXPECT_GT(wanted.Level(), 0);
}

// Pairs a speed that must spare an obstacle with one that must break it: the wire holds at 3 km/h
// and gives way at 20, the palm holds at 25 and breaks at 45.
TEST(VehicleHitsTest, ACarBreaksWhatItDrivesIntoButNotAFenceThatItTouches) {
  ::engine::test::GameRun run;
  HitTrial trial(run);
  EXPECT_FALSE(trial.Breaks("wire", "units/marlin", 3));
  for (const char* material : {"wire", "pickets", "planks", "tin", "hedge", "planter", "shelter", "post"})
    EXPECT_TRUE(trial.Breaks(material, "units/marlin", 20)) << material;
  EXPECT_TRUE(trial.Breaks("young tree", "units/marlin", 35));
  EXPECT_FALSE(trial.Breaks("palm", "units/marlin", 25));
  EXPECT_TRUE(trial.Breaks("palm", "units/marlin", 45));
}

}  // namespace
}  // namespace vehicles::test
