#include "game/wanted/zones/jet/zone_jet_chase.h"

#include <gtest/gtest.h>

#include "engine/testing/expect_log.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/objects/game_objects.h"
#include "game/wanted/zones/zones_fixture.h"
#include "game/wanted/zones/zones_settings.h"
#include "game/weapons/projectiles/homing_rocket.h"

namespace wanted::test {
namespace {

struct JetChaseTest : testing::Test, Zones {
  JetChaseTest() { settings.Soldiers.ActiveRadius = 0; }  // the jet alone
  npc::CarUnit* Jet() const { return zones.JetChase().Jet(); }
  void WaitForJet(double seconds) {
    run.WaitFor(
        "a jet", [&] { return Jet() != nullptr; }, seconds);
  }
  static bool IsRocketFlying() {
    return std::ranges::any_of(scene::GameObjects::GetSceneObjects<weapons::HomingRocket>(),
                               &weapons::HomingRocket::IsFired);
  }
  // What the player's launcher fires, a little beside its mark.
  void FireRocketAt(const npc::CarUnit& jet) {
    auto& entry = rockets.Pool("projectiles/rocket");
    weapons::ThrowableBullet& rocket = entry.GetItem();
    const Vec3 ahead = jet.Rotation().Forward(), mark = jet.Position() + Vec3::Up() * 4;
    rocket.Init(nullptr, game.DamageHandler, entry, player.GetAttackerProvider());
    rocket.GetNode().SetPose(mark + ahead * 25, engine::Quat::LookRotation(-ahead));
    rocket.Fire(mark);
  }

  ZonesSettings& settings = *engine::TheContent().Find<ZonesSettings>("settings/zones");
  game::test::Driver driver{run, walker};
  scene::PoolHandler<weapons::ThrowableBullet> rockets;
};

TEST_F(JetChaseTest, AThiefIsWarnedThenRocketedUntilHisJeepIsAWreck) {
  Steal(driver, "fort_jeep_1");
  WaitForJet(1);
  const float theft = Now() - float(steps.back().Seconds);
  EXPECT_EQ(steps.back().Vehicle, "units/marauder");
  run.WaitFor("a rocket", IsRocketFlying, 20);
  const float firstRocket = Now();
  EXPECT_GT(firstRocket - theft, 3);

  WaitForStep(ZoneStep::JetChaseEnd, 40);
  EXPECT_GT(Now() - firstRocket, 6) << "he has time to get out";
  EXPECT_EQ(told, "JetChaseStart, StolenVehicleDestroyed, JetChaseEnd destroyed");
  EXPECT_EQ(steps.back().Count, 1);
  run.WaitFor(
      "the jet to go", [&] { return !Jet(); }, 6.2);
}

TEST_F(JetChaseTest, AJetThatIsShotDownIsReplacedUntilTheZoneIsBought) {
  Steal(driver, "fort_tank_1");
  WaitForJet(1);
  const npc::CarUnit& first = *Jet();
  FireRocketAt(first);
  run.WaitFor(
      "its fall", [&] { return !Jet(); }, 1);
  const float fall = Now();
  WaitForJet(4);
  EXPECT_NEAR(Now() - fall, 3, 0.2);
  EXPECT_NE(Jet(), &first);

  BuyFort();
  EXPECT_EQ(told, "JetChaseStart, JetChaseEnd zone_bought");
  EXPECT_EQ(steps.back().JetsLost, 1);
  run.Seconds(31);
  EXPECT_FALSE(Jet());
  EXPECT_FALSE(first.IsSpawned());
  EXPECT_EQ(Stars(), 0);
}

TEST_F(JetChaseTest, AJetThatFailsToComeIsSentAgain) {
  engine::test::ExpectLogs("nowhere");
  core::UnitSettings broken;
  broken.templateRef.key = "vehicles/nowhere";
  core::UnitSettings* jet = std::exchange(settings.Jet.Unit, &broken);
  Steal(driver, "fort_tank_1");
  run.Seconds(1);
  EXPECT_FALSE(Jet());
  settings.Jet.Unit = jet;
  WaitForJet(3.5);
}

TEST_F(JetChaseTest, AVehicleThatHasBeenMovedFromItsSpotIsNoTheft) {
  const Vec3 spot = walker.City().Find("fort_tank_1").position;
  PutAt({spot.x + 16, spot.z + 6});
  engine::Node& moved = driver.Park("units/army_tank", spot + Vec3(16, 0, 12), 0);
  run.Seconds(0.5);
  driver.PutBeside(moved);
  ASSERT_TRUE(driver.GetIn(moved));
  run.Seconds(1);
  EXPECT_EQ(told, "");
}

}  // namespace
}  // namespace wanted::test
