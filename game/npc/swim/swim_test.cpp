/*
 * Puts people, boats and a player into and beside water, lets the engine run and checks where they
 * end up. SwimTest adds a deep sea to the yard, and BeachTest raises that sea and lays a shallow
 * floor in it. The water level is static state shared by the tests, so it is set in the
 * constructors and cleared in the destructor. Conditions that hold all the way are checked inside
 * the RunUntil callbacks, the others after a fixed wait.
 */
#include <gtest/gtest.h>

#include "game/npc/model/npc_animator.h"
#include "game/npc/people/people_fixture.h"
#include "game/npc/swim/npc_ai_swim_extension.h"
#include "game/scene/water/water_level.h"

namespace npc::test {
namespace {

// The yard is an island with a quay all round; its east side is at x = 60.
struct SwimTest : ::testing::Test, Yard {
  static constexpr float kSurface = -0.7f;
  SwimTest() {
    // The offset is taken off first, so that the surface itself comes to lie at kSurface.
    scene::WaterLevel::Set(kSurface - scene::WaterLevel::SurfaceOffset);
    // The box is 0.1 m thick and centred 0.05 m lower, so its top is the surface. It reaches from
    // x = 60, the edge of the yard, to x = 120. Waters looks for the area name "Water".
    ways.AddBox({{90, kSurface - 0.05f, 0}, {}}, {60, 0.1f, 120}, engine::TheNavigation().FindArea("Water"));
  }
  ~SwimTest() override { scene::WaterLevel::Clear(); }

  Node& AddBoat(Vec3 position) {
    Node& boat = Node::Create("Boat");
    boat.layer = core::TagsLayers::LayerIndex("Vehicles");
    boat.SetPosition(position);
    // Kinematic, so that neither waves nor a swimmer push it out of the way he must go round.
    boat.AddComponent<engine::RigidBody>(900).SetKinematic(true);
    boat.AddComponent<engine::BoxCollider>(Vec3(2.5f, 2, 7));
    return boat;
  }
};

TEST_F(SwimTest, WhoFallsInSwimsRoundABoatToTheShoreAndWalksAgain) {
  // It covers x 73.75 to 76.25 and z -3 to 4, right across the straight way from x = 90 to the
  // shore.
  Node& boat = AddBoat({75, kSurface, 0.5f});
  HumanBotUnit& unit = Spawn("fisherman", {90, kSurface + 1, 0});
  ASSERT_TRUE(engine.RunUntil([&] { return unit.IsSwimming() && !unit.IsKnockedDown(); }));
  EXPECT_TRUE(unit.IsPuppetLocked());
  engine.Seconds(2);
  ASSERT_TRUE(engine.RunUntil(
      [&] {
        // In the boat's own axes its half sizes are 1.25 and 3.5 m; he is outside when he is
        // beyond either of them.
        Vec3 beside = boat.ToLocal(unit.Position());
        EXPECT_TRUE(std::fabs(beside.x) > 1.25f || std::fabs(beside.z) > 3.5f) << "he is inside the boat";
        EXPECT_GT(HeadHeight(unit), kSurface - 0.15f);
        // A failure ends the wait, or the same message would come every frame for up to 30 s.
        return !unit.IsSwimming() || HasFailure();
      },
      30));
  engine.Seconds(0.5);
  EXPECT_NEAR(unit.Position().y, 0, 0.25f);
  EXPECT_FALSE(unit.IsPuppetLocked());
  ASSERT_TRUE(unit.WalkTo({50, 0, 0}, 0));
  EXPECT_TRUE(engine.RunUntil([&] { return unit.HasReachedDestination(); }));
}

// The yard lies a hand above the sea, and off its east side the water is knee-deep for a while.
struct BeachTest : SwimTest {
  static constexpr float kSea = -0.1f, kBottom = -0.45f, kDeep = 78;  // m
  BeachTest() {
    // The base constructor has already run, so this replaces its level. Its water box stays, but
    // that one's top at -0.7 is below the bottom at -0.45.
    scene::WaterLevel::Set(kSea - scene::WaterLevel::SurfaceOffset);
    ways.AddBox({{90, kSea - 0.05f, 0}, {}}, {60, 0.1f, 120}, engine::TheNavigation().FindArea("Water"));
    Node& shallows = Node::Create("Shallows");
    shallows.layer = core::TagsLayers::LayerIndex("Ground");
    // The box is 1 m thick, so half a metre down puts its top at kBottom, 0.35 m under the sea.
    shallows.SetPosition({(kHalf + kDeep) / 2, kBottom - 0.5f, 0});
    shallows.AddComponent<engine::BoxCollider>(Vec3(kDeep - kHalf, 1, 40));
  }
  static bool SeemsToSwim(HumanBotUnit& unit) { return unit.Brain()->Animator().parameters.Swimming; }
};

TEST_F(BeachTest, WhoCanStandWadesAshoreFromWhereverHeWasThrown) {
  HumanBotUnit& swimmer = Spawn("fisherman", {85, kSea + 1, 5});
  HumanBotUnit& thrown = Spawn("worker", {70, kBottom, -5});
  thrown.Puppet()->Throw({0, 3, 0});
  for (HumanBotUnit* unit : {&swimmer, &thrown}) {
    // Taken afresh for each man: the second has been moving while the first was watched.
    Vec3 before = unit->Position();
    ASSERT_TRUE(engine.RunUntil(
        [&] {
          if (unit->Position().x < kDeep - 1 && !unit->IsKnockedDown()) {
            EXPECT_FALSE(SeemsToSwim(*unit)) << "he would hang in the air";
            // A longer step in one frame would be a jump, not wading.
            EXPECT_LT(FlatDistance(before, unit->Position()), 0.8f);
          }
          before = unit->Position();
          return HasFailure() || (unit->IsOnNavMesh() && !unit->IsSwimming() && !unit->IsKnockedDown());
        },
        30));
    EXPECT_NEAR(unit->Position().x, kHalf, 1);
  }
}

TEST_F(BeachTest, NobodyIsSafeInTheSurf) {
  auto& player = AddPlayer({70, kBottom, 0});
  HumanBotUnit& unit = Spawn("gangster_bat", {50, 0, 0});
  // With no chance of a swim, what can still send him in is the rule for water shallow enough to
  // wade.
  unit.Model()->Require<NpcAiSwimExtension>().settings.waterChaseChance = 0;
  unit.OverrideCombatTarget(&player.GetNode());
  EXPECT_TRUE(engine.RunUntil([&] { return player.GetHealth() < 1000; }, 15));
  EXPECT_FALSE(SeemsToSwim(unit));
  player.DoDamage(1000, &unit.Brain()->GetNode(), false);
  EXPECT_TRUE(engine.RunUntil([&] { return unit.IsOnNavMesh() && !unit.IsSwimming(); }, 15));
}

TEST_F(SwimTest, TheDeadFloatWhereTheyAreAndComeBackDry) {
  HumanBotUnit& unit = Spawn("gangster", {80, kSurface + 1, 0});
  unit.Kill();
  engine.Seconds(20);
  EXPECT_NEAR(unit.Puppet()->GetRagdoll().CenterOfMass().y, kSurface, 0.4f);
  EXPECT_NEAR(unit.Position().x, 80, 4);
  // The checks below still read `unit`: the next gangster is expected to be the same pooled man,
  // and he must not keep his buoyancy.
  people.Release(&unit);
  Spawn("gangster").KnockDown();
  engine.Seconds(2);
  EXPECT_FALSE(unit.IsSwimming());
  EXPECT_LT(HeadHeight(unit), 0.5f) << "he has his weight again";
}

TEST_F(SwimTest, AChaserGoesInHoldsTheShoreOrShootsFromIt) {
  struct Case {
    const char* who;
    bool mayChase, swims, hurts;
  };
  auto& player = AddPlayer({70, kSurface - 1, 0});
  // The last one may go in but stays dry, because a target within firing range keeps him ashore.
  for (Case c : {Case{"gangster_bat", true, true, true}, Case{"gangster_bat", false, false, false},
                 Case{"gangster", true, false, true}}) {
    SCOPED_TRACE(std::string(c.who) + (c.mayChase ? " may chase" : ""));
    // Each case must do its own harm, so the health starts full and the last attacker is released
    // at the end.
    player.ResetHealth();
    HumanBotUnit& unit = Spawn(c.who, {45, 0, 0});
    unit.SetWaterChase(c.mayChase, c.mayChase);
    unit.OverrideCombatTarget(&player.GetNode());
    engine.Seconds(15);
    EXPECT_EQ(unit.IsSwimming(), c.swims);
    EXPECT_EQ(player.GetHealth() < 1000, c.hurts);
    // All start at x = 45, so even the one who holds the shore has to come forward.
    EXPECT_GT(unit.Position().x, 49);
    people.Release(&unit);
  }
}

}  // namespace
}  // namespace npc::test
