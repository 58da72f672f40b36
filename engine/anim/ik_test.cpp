/*
 * Checks the limb and head solvers on small node trees, by where the bones end up in the world.
 * The arm cases cover targets within reach, too far, too near and in the shoulder itself, then the
 * side of the elbow and a half weight.
 */
#include "engine/anim/ik.h"

#include <gtest/gtest.h>

#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"

namespace engine {
namespace {

// Hangs straight down from a shoulder that is turned and stands somewhere; 0.3 and 0.2 m long.
Limb MakeArm() {
  Node& body = Node::Create("Body");
  body.SetPose({5, 1, 5}, Quat::Yaw(40));
  Node &upper = Node::Create("Upper", &body), &lower = Node::Create("Lower", &upper);
  Node& hand = Node::Create("Hand", &lower);
  lower.SetLocalPosition({0, -0.3f, 0});
  hand.SetLocalPosition({0, -0.2f, 0});
  return {upper, lower, hand};
}

TEST(IkTest, AHandComesAsNearAsTheArmReaches) {
  test::TestEngine engine;
  struct Case {
    Vec3 target, hand;  // from the shoulder
  };
  // The arm reaches from 0.3 - 0.2 = 0.1 m to 0.5 m, so targets at 3 m and 0.01 m end at those
  // limits. A target in the shoulder gives no direction, and the arm stays hanging.
  for (auto [target, hand] :
       {Case{{0.1f, 0.1f, 0.3f}, {0.1f, 0.1f, 0.3f}}, Case{{0, 0.4f, 0}, {0, 0.4f, 0}},
        Case{{0, 0, 3}, {0, 0, 0.5f}}, Case{{0, 0, 0.01f}, {0, 0, 0.1f}}, Case{{0, 0, 0}, {0, -0.5f, 0}}}) {
    Limb arm = MakeArm();
    Vec3 shoulder = arm.upper.Position();
    SolveTwoBones(arm, shoulder + target, Vec3::Right());
    EXPECT_LT(Vec3::Distance(arm.end.Position(), shoulder + hand), 0.003f) << target.y << ' ' << target.z;
  }
}

TEST(IkTest, TheElbowPointsWhereItIsToldAndWeightStopsHalfWay) {
  test::TestEngine engine;
  for (float side : {-1.0f, 1.0f}) {
    Limb arm = MakeArm();
    SolveTwoBones(arm, arm.upper.Position() + Vec3(0, 0, 0.3f), Vec3::Right() * side);
    EXPECT_GT((arm.lower.Position() - arm.upper.Position()).x * side, 0.15f);
  }
  Limb arm = MakeArm();
  // From straight down to forward is 90 degrees, so half the weight gives about 45.
  SolveTwoBones(arm, arm.upper.Position() + Vec3(0, 0, 1), -Vec3::Up(), 0.5f);
  EXPECT_NEAR(Vec3::Angle(arm.end.Position() - arm.upper.Position(), Vec3::Forward()), 45, 2);
}

TEST(IkTest, AHeadTurnsNoFartherThanANeckDoes) {
  test::TestEngine engine;
  Node& head = Node::Create("Head");
  TurnHead(head, {}, {1, 0, 1});
  EXPECT_NEAR(head.Rotation().Euler().y, 45, 0.1f);
  // The target lies about 169 degrees round, so the limit decides. It counts from the body, not
  // from the 45 degrees where the head already is.
  TurnHead(head, {}, {1, 0, -5}, 1, 70);
  EXPECT_NEAR(head.Rotation().Euler().y, 70, 0.1f);
}

}  // namespace
}  // namespace engine
