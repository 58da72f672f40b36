/*
 * Plays out the puppet in a simulated yard: shots that must find the limbs, blows, cars, death, a
 * moving deck and a hop. The tests spawn a unit, act on it, let the engine run for some frames or
 * seconds and then look at where the body is. Time has to pass between a blow and its check,
 * because knocks are taken at the next fixed step. Loops that reuse the yard release their unit
 * before the next round.
 */
#include <gtest/gtest.h>

#include "game/npc/people/people_fixture.h"

namespace npc::test {
namespace {

struct PuppetTest : ::testing::Test, Yard {};

TEST_F(PuppetTest, LimbsFollowAWalkerSoThatShotsFindHim) {
  HumanBotUnit& unit = Spawn("worker");
  unit.WalkTo({10, 0, 0}, 0);
  engine.Seconds(3);
  engine::Hit hit;
  // The shot crosses his path from 5 m aside at 1.6 m up, so it finds the head only if the limbs
  // have kept up with the walk.
  ASSERT_TRUE(engine::ThePhysics().Raycast(unit.Position() + Vec3(0, 1.6f, -5), Vec3::Forward(), 10,
                                           engine::LayerMask(core::TagsLayers::ShotLayers), &hit));
  EXPECT_EQ(hit.node, &unit.Puppet()->Head().GetNode());
}

TEST_F(PuppetTest, AShotAtABigCapHitsTheHeadThatWearsIt) {
  HumanBotUnit& unit = Spawn("puffball");
  // 1.8 * 0.86 is about 1.55 m; the ray also passes 0.18 m beside his middle, where the cap has to
  // stop it.
  constexpr float kCap = 1.8f * 0.86f;  // m up
  engine::Hit hit;
  ASSERT_TRUE(engine::ThePhysics().Raycast(unit.Position() + Vec3(0.18f, kCap, -5), Vec3::Forward(), 10,
                                           engine::LayerMask(core::TagsLayers::ShotLayers), &hit));
  EXPECT_EQ(hit.node, &unit.Puppet()->Head().GetNode());
}

TEST_F(PuppetTest, AWeakHitMakesHimFlinchAndAStrongOneFellsHimUntilHeGetsUpAndWalksOn) {
  for (Vec3 direction : {Vec3(0, 0, 1), Vec3(0, 0, -1), Vec3(1, 0, 0)}) {
    HumanBotUnit& unit = Spawn("worker");
    Muscle& chest = *unit.Puppet()->Muscles()[1];
    unit.WalkTo({0, 0, 12}, 0);
    // 990 N stays under the 999 N from which a hit fells at the default knockOutForce, while the
    // 1000 N below reach it.
    chest.Hit(1000, direction * 990, chest.Body().WorldCenterOfMass());
    engine.Frames(2);
    EXPECT_FALSE(unit.IsKnockedDown());
    EXPECT_TRUE(unit.Brain()->show.IsBeingHit());

    chest.Hit(1000, direction * 1000, chest.Body().WorldCenterOfMass());
    engine.Seconds(1.2);
    EXPECT_TRUE(unit.IsKnockedDown());
    EXPECT_FALSE(unit.IsAgentActive());
    EXPECT_LT(HeadHeight(unit), 0.6f);
    EXPECT_GT(Vec3::Dot(unit.Position(), direction), 0.3f);

    ASSERT_TRUE(engine.RunUntil([&] { return unit.IsGettingUp(); }, 4));
    float jump = 0;
    Node& head = unit.Puppet()->GetRagdoll().GetSkeleton().Get(Bone::Head);
    // Follows the head frame by frame and keeps its longest step, so a snap between lying pose and
    // motion would show up as one big jump.
    for (Vec3 before = head.Position(); unit.IsKnockedDown(); before = head.Position()) {
      engine.Frames(1);
      jump = std::max(jump, Vec3::Distance(before, head.Position()));
    }
    EXPECT_LT(jump, 0.12f) << "he gets up in one movement";
    EXPECT_GT(HeadHeight(unit), 1.4f);
    EXPECT_TRUE(engine.RunUntil([&] { return FlatDistance(unit.Position(), {0, 0, 12}) < 0.6f; }, 15));
    people.Release(&unit);
  }
}

TEST_F(PuppetTest, ACarThrowsHimAtEveryLevelOfOptimisation) {
  const std::function<void(HumanBotUnit&)> levels[] = {
      [](HumanBotUnit& unit) { unit.DeactivateOptimization(); },
      [](HumanBotUnit& unit) { unit.ActivateMediumOptimization(); },
      [](HumanBotUnit& unit) { unit.ActivateFullOptimization(false); }};
  for (const auto& optimise : levels) {
    HumanBotUnit& unit = Spawn("worker");
    optimise(unit);
    // 50 / 3.6 is about 13.9 m/s, well above the speed from which a vehicle also throws him aside.
    DriveBumper({-5, 0, 0}, 50 / 3.6f, 0.4f);
    // Asked for again while he flies: RefreshPresence has to keep a limp body that has not
    // settled, whatever the mode.
    optimise(unit);  // must not freeze him in the air
    ASSERT_TRUE(engine.RunUntil([&] { return unit.IsGettingUp(); }));
    EXPECT_GT(unit.Position().x, 5);
    EXPECT_LT(unit.Position().x, 40);
    EXPECT_NEAR(unit.Position().y, 0, 0.2f);
    people.Release(&unit);
  }
}

TEST_F(PuppetTest, ASlowCarDoesNotCarryHimAlong) {
  HumanBotUnit& unit = Spawn("worker");
  // Keeps him down, so he is still lying when the position is checked.
  unit.Puppet()->canGetUp = false;
  DriveBumper({-6, 0, 0.2f}, 2, 7);
  EXPECT_TRUE(unit.IsKnockedDown());
  EXPECT_LT(unit.Position().x, 4);
}

TEST_F(PuppetTest, AFastCarFlingsHimAsideAndDoesNotKeepHimOnItsBonnet) {
  for (float kmh : {60.0f, 110.0f}) {
    HumanBotUnit& unit = Spawn("worker");
    DriveBumper({-5, 0, 0.2f}, kmh / 3.6f, 1);
    // The bumper starts at z = 0.2, so the shorter way out is towards -z. At 60 km/h, or 16.7 m/s,
    // a fifth of the speed gives 3.3 m/s aside; at 110 the limit of 5 holds.
    EXPECT_LT(unit.Position().z, -2) << kmh;
    people.Release(&unit);
  }
}

TEST_F(PuppetTest, TheDeadLieInOnePieceWithKneesThatBendBackwardsAndFallAsleep) {
  HumanBotUnit& unit = Spawn("gang_boss");
  unit.Kill();
  Ragdoll& ragdoll = unit.Puppet()->GetRagdoll();
  ASSERT_TRUE(engine.RunUntil([&] { return ragdoll.IsAsleep(); }, 5));
  // Five more seconds show that the body stays asleep and is not woken again by its own joints.
  engine.Seconds(5);
  EXPECT_TRUE(ragdoll.IsAsleep());
  EXPECT_LT(HeadHeight(unit), 0.5f);
  for (const Ragdoll::Limb& limb : ragdoll.Limbs()) {
    // Model and physics have to agree within 5 cm for each limb, or the body would look torn
    // apart.
    EXPECT_LT(Vec3::Distance(limb.bone->Position(), limb.body->Position()), 0.05f) << limb.bone->name;
    EXPECT_GT(limb.body->WorldCenterOfMass().y, 0.03f) << limb.bone->name;
  }
  for (Bone knee : {Bone::LeftLowerLeg, Bone::RightLowerLeg}) {
    // The z of the turned up axis tells which way the knee bends; -0.1 leaves a little play around
    // straight.
    EXPECT_GT(ragdoll.GetSkeleton().Get(knee).LocalRotation().Up().z, -0.1f);
  }
}

TEST_F(PuppetTest, WhoLiesOnAMovingDeckGetsUpAfterTwoSeconds) {
  HumanBotUnit& unit = Spawn("worker");
  Node& deck = Node::Create("Deck");
  deck.layer = core::TagsLayers::LayerIndex("Dynamics");
  auto& body = deck.AddComponent<engine::RigidBody>();
  body.SetKinematic(true);
  deck.AddComponent<engine::BoxCollider>(Vec3(30, 0.04f, 30));
  unit.KnockDown();
  float time = 0;
  // The deck moves by 0.02 m for each 0.02 counted, so 1 m/s, far above the 0.1 m/s from which a
  // platform counts as moving.
  for (; !unit.IsGettingUp() && time < 5; time += 0.02f) body.MovePosition({time, 0, 0}), engine.Frames(1);
  // The expected 2 s are MaxSprawlTime.
  EXPECT_NEAR(time, 2, 0.3f);
}

TEST_F(PuppetTest, WhoLiesUnderACarGetsUpBesideIt) {
  Node& car = Node::Create("Car");
  car.layer = core::TagsLayers::LayerIndex(core::TagsLayers::Vehicles);
  car.SetPosition({6, 0, 0});
  car.AddComponent<engine::RigidBody>().SetKinematic(true);
  // The box ends 0.9 m from its middle. With a radius of 0.3 m a place 1.05 m aside still touches
  // it and 1.4 m is the first free one, hence the 1.1 expected below.
  car.AddComponent<engine::BoxCollider>(Vec3(1.8f, 0.6f, 4), Vec3(0, 0.5f, 0));
  HumanBotUnit& unit = Spawn("worker");
  Puppet& puppet = *unit.Puppet();
  unit.KnockDown();
  engine.Seconds(0.5);
  puppet.Teleport({6, 0, 0}, puppet.TargetRoot().Rotation());
  unit.AllowGetUp();
  ASSERT_TRUE(engine.RunUntil([&] { return unit.IsGettingUp(); }, 8));
  engine.Frames(2);
  EXPECT_GT(std::fabs(unit.Position().x - 6), 1.1f);
  EXPECT_NEAR(unit.Position().y, 0, 0.1f);
}

TEST_F(PuppetTest, AHopComesDownWhereHeGoesOn) {
  HumanBotUnit& unit = Spawn("skater");
  unit.WalkTo({0, 0, 8}, 0);
  engine.Seconds(1);
  unit.Jump();
  // With the default 0.3 s and 1.5 m, 0.14 s is close to the top: 1.5 * sin(0.47 * pi) is about
  // 1.49 m.
  engine.Seconds(0.14);
  EXPECT_GT(unit.Position().y, 1.3f);
  unit.Jump();  // the second starts from the ground too
  engine.Seconds(0.14);
  // Had the second hop started from the height of the first, he would be near 3 m.
  EXPECT_LT(unit.Position().y, 1.7f);
  // He gets there only if the path is handed back to the agent after landing.
  EXPECT_TRUE(engine.RunUntil([&] { return Vec3::Distance(unit.Position(), {0, 0, 8}) < 0.6f; }));
}

}  // namespace
}  // namespace npc::test
