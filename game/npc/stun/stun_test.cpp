/*
 * Plays whole scenes with the stun handler in a simulated yard: somebody is spawned, mostly
 * registered with a pose, and killed, then time runs on and his health, posture, place and stars
 * are checked. The times in a test add up from the blow, so a changed duration in the stun
 * settings shifts what they expect.
 */
#include <gtest/gtest.h>

#include "engine/nav/nav_obstacle.h"
#include "game/npc/people/people_fixture.h"
#include "game/npc/stun/pedestrian_stun_handler.h"
#include "game/npc/stun/stun_stars_view.h"
#include "game/npc/traffic/pedestrians_manager_data.h"
#include "game/scene/objects/game_objects.h"
#include "game/scene/victims/victims_handler.h"

namespace npc::test {
namespace {

// The handler is given the yard's people, which as part of a base exist before it and outlive it.
// It is stopped in the destructor's body, while the victims and people are still there.
struct StunTest : ::testing::Test, Yard {
  StunTest() { stuns.Init(&victims, &people); }
  ~StunTest() override { stuns.Stop(); }

  static int StarsShown() {
    // Hidden views may still exist for later use, so only the active ones count.
    return int(std::ranges::count_if(scene::GameObjects::GetSceneObjects<StunStarsView>(),
                                     &StunStarsView::IsActive));
  }

  scene::VictimsHandler victims;
  PedestrianStunHandler stuns{engine::TheContent().Find<PedestrianStunConfig>("settings/stun")};
  Node& player = AddPlayer({0, 0, -2}).GetNode();
};

TEST_F(StunTest, APeacefulOneSitsUnderStarsAndWalksOnAfterThirteenSeconds) {
  HumanBotUnit& unit = Spawn("tourist");
  unit.SetWaypoints({{0, 0, 30}, {10, 0, 30}});
  unit.SetWanderWaypoints();
  stuns.Register(unit, true, StunPose::Sitting);
  unit.Kill(&player);
  engine.Seconds(5);
  // A second blow while he sits must neither kill him nor count as another stun, nor start his
  // time afresh.
  unit.Kill(&player);
  EXPECT_EQ(unit.StunCount(), 1);
  EXPECT_FALSE(unit.IsDead());
  EXPECT_TRUE(PedestrianStunHandler::IsStunned(unit.Puppet()));
  // Well below a standing head, which the last test expects above 1.4 m.
  EXPECT_NEAR(HeadHeight(unit), 0.7f, 0.15f);
  EXPECT_EQ(StarsShown(), 1);
  EXPECT_EQ(unit.Damage()->GetHealth(), 0);

  // Now 10.1 s after the first blow: the stars are gone and he is healed, but he has yet to walk.
  engine.Seconds(5.1);
  EXPECT_EQ(StarsShown(), 0);
  EXPECT_EQ(unit.Damage()->GetHealth(), 100);
  // At 12.9 s he is still where he was; at 14.9 s he must be well on his way to the waypoint at z
  // = 30.
  engine.Seconds(2.8);
  EXPECT_LT(FlatDistance(unit.Position(), {}), 0.2f);
  engine.Seconds(2);
  EXPECT_GT(unit.Position().z, 2);
  EXPECT_FALSE(PedestrianStunHandler::IsStunned(unit.Puppet()));
}

TEST_F(StunTest, TheBlowThatDefeatsHimStillThrowsHimAndHeSitsWhereHeLands) {
  HumanBotUnit& unit = Spawn("tourist");
  stuns.Register(unit, true, StunPose::Sitting);
  // The throw comes before the defeat, so the stun has to let it play out and seat him only after
  // he has landed.
  unit.Puppet()->Throw({12, 4, 0});
  unit.Kill(&player);
  engine.Seconds(9);
  EXPECT_GT(unit.Position().x, 5);
  EXPECT_NEAR(HeadHeight(unit), 0.7f, 0.15f);
  EXPECT_FALSE(unit.IsKnockedDown());
}

TEST_F(StunTest, HeMakesNoWayForACar) {
  HumanBotUnit& unit = Spawn("tourist");
  stuns.Register(unit, true, StunPose::Sitting);
  unit.Kill(&player);
  engine.Seconds(1);
  Node& car = Node::Create("Car");
  car.AddComponent<engine::NavObstacle>(Vec3(2, 1.5f, 4), Vec3(0, 0.75f, 0));
  // The car creeps 3 cm a frame right across his place at the origin, slowly enough for a walking
  // agent to be pushed aside.
  for (float z = -5; z < 5; z += 0.03f) car.SetPosition({0, 0, z}), engine.Frames(1);
  EXPECT_LT(FlatDistance(unit.Position(), {}), 0.3f);
}

TEST_F(StunTest, ARagdollLiesForTenSecondsAndGetsUpHealed) {
  HumanBotUnit& unit = Spawn("gangster");
  stuns.Register(unit, false, StunPose::Ragdoll);
  unit.Kill(&player);
  // Just short of the ten seconds; after that he has 3 s to get up and be given back to his own
  // control.
  engine.Seconds(9.9);
  EXPECT_TRUE(unit.IsKnockedDown() && !unit.IsGettingUp());
  EXPECT_TRUE(engine.RunUntil([&] { return !unit.IsControlledByEffect(); }, 3));
  EXPECT_EQ(unit.Damage()->GetHealth(), 150);
  EXPECT_EQ(StarsShown(), 0);
}

TEST_F(StunTest, WhoIsNotPeacefulDiesAndHasStarsUntilHisRelease) {
  HumanBotUnit& unit = Spawn("gangster");
  // Only peaceful ones are taken here, so the registration does not save the gangster.
  stuns.Register(unit, true, StunPose::Sitting);
  unit.Kill(&player);
  engine.Seconds(20);
  EXPECT_TRUE(unit.IsDead());
  EXPECT_EQ(StarsShown(), 1);
  people.Release(&unit);
  EXPECT_EQ(StarsShown(), 0);
}

TEST_F(StunTest, WhoIsHeldByAnotherEffectIsHealedInstead) {
  HumanBotUnit& unit = Spawn("tourist");
  stuns.Register(unit, true, StunPose::Sitting);
  // Control is already taken when the blow falls, so no stun can begin; he gets his health back at
  // once.
  unit.BeginEffectControl();
  unit.Kill(&player);
  EXPECT_EQ(unit.Damage()->GetHealth(), 100);
  EXPECT_EQ(unit.StunCount(), 0);
}

TEST_F(StunTest, AReleaseInTheMiddleLeavesNothingBehind) {
  for (StunPose pose : {StunPose::Sitting, StunPose::Ragdoll}) {
    HumanBotUnit& unit = Spawn("tourist");
    stuns.Register(unit, true, pose);
    unit.Kill(&player);
    engine.Seconds(2);
    people.Release(&unit);
    EXPECT_EQ(StarsShown(), 0);
    // The pool must hand out the very same unit, or the checks that follow would not show what the
    // release left behind on it.
    ASSERT_EQ(&Spawn("tourist"), &unit);
    EXPECT_GT(HeadHeight(unit), 1.4f);
    EXPECT_FALSE(PedestrianStunHandler::IsStunned(unit.Puppet()));
    unit.Kill(&player);
    EXPECT_TRUE(unit.IsDead()) << "he is no longer registered";
    people.Release(&unit);
  }
}

}  // namespace
}  // namespace npc::test
