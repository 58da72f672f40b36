/*
 * Puts capsules into small worlds of boxes, ramps, lifts and loose crates and checks where they
 * end up after a number of moves. The fixture places a walker by its feet and reads its place back
 * the same way, so the expected numbers are surface coordinates. Gravity is no part of Move: Step
 * adds it by hand from what the previous Move touched, and Walk repeats Step for a span of time.
 * Tests that need no gravity call Move directly. The last test replaces exact places by counters,
 * taken over a random city.
 */
#include "engine/physics/character_capsule.h"

#include "engine/base/rng.h"
#include "engine/physics/physics_fixture.h"

namespace engine {
namespace {

constexpr float kFrame = 1 / 60.0f;

class CharacterCapsuleTest : public PhysicsTest {
 protected:
  // Feet on the given point.
  CharacterCapsule& Walker(Vec3 feet, float height = 1.8f) {
    Node& node = Node::Create("walker");
    auto& capsule = node.AddComponent<CharacterCapsule>(height, 0.35f);
    // The origin is the centre: at 1.8 m the node goes 0.9 + 0.05 = 0.95 m above the point, one
    // skin width higher than contact. Feet subtracts the same sum, so a walker at rest on a floor
    // reads as the floor's height.
    node.SetPosition(feet + Vec3(0, height / 2 + capsule.skinWidth, 0));
    return capsule;
  }
  static Vec3 Feet(const CharacterCapsule& capsule) {
    return capsule.GetNode().Position() - Vec3(0, capsule.Height() / 2 + capsule.skinWidth, 0);
  }
  // As a player does: gravity grows while nothing is below.
  struct Fall {
    float speed = 0;
  };
  static void Step(CharacterCapsule& capsule, Vec3 velocity, Fall& fall) {
    // IsGrounded answers for an earlier Move, so a new capsule starts out falling. In the air each
    // frame adds 20 / 60 = 0.33 m/s downwards; on the ground the speed is zero and Move gets no
    // downward part at all.
    fall.speed = capsule.IsGrounded() ? 0 : fall.speed - 20 * kFrame;
    capsule.Move((velocity + Vec3(0, fall.speed, 0)) * kFrame);
  }
  static void Walk(CharacterCapsule& capsule, Vec3 velocity, float seconds) {
    Fall fall;
    // Adding a half rounds to the nearest count: 2 s are 120 steps even if the division gives
    // 119.99. The fall speed starts from zero at each call and does not carry over from the Walk
    // before.
    for (int i = int(seconds / kFrame + 0.5f); i > 0; --i) Step(capsule, velocity, fall);
  }
  // Rises towards +z and leaves the ground at this place.
  static void Ramp(Vec3 start, float degrees) {
    Quat turn = Quat::FromEuler(-degrees, 0, 0);
    // The top face runs through the start point, from 1 m before it to 13 m after it along the
    // slope. The part before it lies below the start, so there is no lip at the foot.
    Box(start + turn * Vec3(0, -0.5f, 6), {4, 1, 14}, turn);
  }
};

TEST_F(CharacterCapsuleTest, ClimbsWhatIsLowOrFlatEnoughWithoutLosingSpeed) {
  Ground();
  struct Case {
    const char* name;
    float x;
    bool climbs;
  };
  // A kerb, a flight of stairs, a ramp of 30 degrees; and what it must not climb.
  Box({0, 0.075f, 10}, {4, 0.15f, 10});
  // The tops lie at 0.18, 0.36 and so on up to 2.16 m, each riser below the stepHeight of 0.35.
  // The front faces begin at z 5 and the last tread ends at 8.6, just beyond the 8.4 that a walker
  // from z 3 reaches.
  for (int i = 0; i < 12; ++i)
    Box({10, 0.09f * float(i + 1), 5.15f + float(i) * 0.3f}, {4, 0.18f * float(i + 1), 0.3f});
  Ramp({20, 0, 5}, 30);
  // 0.5 m is more than stepHeight, and the 55 degrees below are more than the slopeLimit of 45.
  Box({30, 0.25f, 10}, {4, 0.5f, 10});
  Ramp({40, 0, 5}, 55);
  for (Case c : {Case{"kerb", 0, true},
                 {"stairs", 10, true},
                 {"ramp", 20, true},
                 {"wall", 30, false},
                 {"cliff", 40, false}}) {
    CharacterCapsule& capsule = Walker({c.x, 0.01f, 3});
    Vec3 start = Feet(capsule);
    Fall fall;
    float highest = 0, jump = 0, before = start.y;
    for (int i = 0; i < 120; ++i) {
      Step(capsule, {0, 0, 2.7f}, fall);
      float height = Feet(capsule).y;
      // The largest change of height within one frame. Its limit of 0.12 is less than the kerb's
      // 0.15 and a stair's 0.18, so a step taken in a single frame fails.
      jump = std::max(jump, std::fabs(height - before));
      highest = std::max(highest, height), before = height;
    }
    Vec3 end = Feet(capsule);
    if (c.climbs) {
      // 120 frames are 2 s, so the full 5.4 m along z must be covered, uphill too.
      EXPECT_NEAR(end.z - start.z, 2.7f * 2, 0.1f) << c.name;
      EXPECT_GT(highest, 0.13f) << c.name;
      EXPECT_LT(jump, 0.12f) << c.name << " is climbed in jerks";
    } else {
      EXPECT_LT(highest, 0.1f) << c.name;
    }
    EXPECT_NEAR(end.x, c.x, 0.05f) << c.name;
    EXPECT_TRUE(capsule.IsGrounded()) << c.name;
    // And back down without a flight.
    int inAir = 0;
    for (int i = 0; i < 120; ++i) {
      Step(capsule, {0, 0, -2.7f}, fall);
      inAir += !capsule.IsGrounded();
    }
    EXPECT_NEAR(Feet(capsule).y, 0, 0.02f) << c.name;
    // A few frames without ground are allowed, as where an edge is left behind.
    EXPECT_LE(inAir, 4) << c.name;
  }
}

TEST_F(CharacterCapsuleTest, SlidesAlongWallsAndStopsInCorners) {
  Ground();
  // The faces line up at x 1.5 from z -5 to 15, with a joint every 2 m. The box that follows
  // closes the way at z 15.
  for (int i = 0; i < 10; ++i) Box({2, 1, float(i) * 2 - 4}, {1, 2, 2});  // a wall of flush pieces
  Box({0, 1, 15.5f}, {10, 2, 1});
  CharacterCapsule& capsule = Walker({0, 0, 0});
  Walk(capsule, {2, 0, 2}, 2);
  EXPECT_NEAR(Feet(capsule).x, 1.5f - 0.35f - capsule.skinWidth, 0.01f);
  // The forward half of the speed must survive the sliding: 2 m/s for 2 s gives 4 m, across the
  // joint at z 3.
  EXPECT_NEAR(Feet(capsule).z, 4, 0.1f) << "it gets stuck at the joints";
  EXPECT_TRUE(capsule.Touches() & CharacterCapsule::kSides);
  // Without the end wall this would lead 16 m further; with it the capsule stops at 15 - 0.35 -
  // 0.05 = 14.6.
  Walk(capsule, {4, 0, 4}, 4);
  EXPECT_NEAR(Feet(capsule).z, 15 - 0.35f - capsule.skinWidth, 0.01f);
  Vec3 corner = Feet(capsule);
  Walk(capsule, {4, 0, 4.1f}, 0.5f);
  EXPECT_LT((Feet(capsule) - corner).Length(), 0.01f) << "it trembles in the corner";
  Walk(capsule, {-3, 0, -3}, 1);
  EXPECT_LT(Feet(capsule).z, 12) << "it does not come out of the corner";
}

TEST_F(CharacterCapsuleTest, ASwimmerGoesOnBelowACeilingOfManyPieces) {
  constexpr float kPiece = 0.7f;
  // The undersides lie flush at y 4 while each piece is shifted 0.1 m sideways, so the joints are
  // crossed under steady upward pressure. 300 frames are 5 s, and 1.3 m/s then gives the 6.5 m
  // expected below.
  for (int i = 0; i < 12; ++i) Box({0.1f * float(i), 4.5f, kPiece * float(i)}, {4, 1, kPiece});
  for (float sideways : {0.0f, 0.3f, -1.0f}) {
    CharacterCapsule& capsule = Walker({0.2f, 1, 0});
    for (int i = 0; i < 300; ++i) capsule.Move(Vec3(sideways * 0.3f, 1.5f, 1.3f) * kFrame);
    EXPECT_NEAR(Feet(capsule).z, 6.5f, 0.1f) << sideways;
    // The walker with sideways 0.3 arrives only 0.45 m beside the first one, less than two radii,
    // and would run into it.
    capsule.GetNode().Destroy();
  }
}

TEST_F(CharacterCapsuleTest, NeverTunnels) {
  Ground();
  Box({0, 1, 30}, {20, 2, 0.05f});
  for (float frame : {1 / 60.0f, 1 / 15.0f, 0.5f}) {
    CharacterCapsule& capsule = Walker({0, 0, 0});
    // One move covers 1 m, 4 m or 30 m towards a wall 0.05 m thick, so looking only at the end of
    // the way would miss it.
    for (float time = 0; time < 2; time += frame) capsule.Move(Vec3(3, -10, 60) * frame);
    EXPECT_NEAR(Feet(capsule).z, 30 - 0.025f - 0.35f - capsule.skinWidth, 0.01f);
    EXPECT_NEAR(Feet(capsule).y, 0, 0.01f);
  }
  CharacterCapsule& falling = Walker({-15, 200, 0});
  // Ten moves ask for 600 m where the ground is 200 m below.
  for (int i = 0; i < 10; ++i) falling.Move({0, -60, 0});
  EXPECT_NEAR(Feet(falling).y, 0, 0.01f);
}

TEST_F(CharacterCapsuleTest, SlidesDownWhatIsTooSteepAndStandsOnTheRest) {
  Ground();
  Ramp({0, 0, 5}, 60);
  Ramp({10, 0, 5}, 40);
  // At z 10 the steep ramp is 5 * tan(60) = 8.66 m high and the other one 5 * tan(40) = 4.2 m, so
  // both walkers start a little above their slope.
  CharacterCapsule& slips = Walker({0, 9.5f, 10});
  CharacterCapsule& stands = Walker({10, 5, 10});
  Walk(slips, {}, 3);
  Walk(stands, {}, 1);
  EXPECT_LT(Feet(slips).y, 0.5f);
  Vec3 place = Feet(stands);
  EXPECT_GT(place.y, 1);
  Walk(stands, {}, 2);
  // The first second is for landing. After that not even a millimetre of creeping is allowed.
  EXPECT_LT((Feet(stands) - place).Length(), 0.001f);
}

TEST_F(CharacterCapsuleTest, RidesAPlatformAndIsPushedOutOfIt) {
  RigidBody& lift = MovingBox({0, -0.5f, 0}, {4, 1, 4});
  lift.SetKinematic(true);
  CharacterCapsule& capsule = Walker({1, 0, 1});
  Fall fall;
  for (int i = 0; i < 200; ++i) {
    Vec3 step(0.03f, i < 100 ? 0.04f : -0.04f, 0);
    // The lift goes first and rises 0.04 m, which still fits into the skin gap of 0.05. Then the
    // capsule makes the same step, and only then does gravity act. Over 200 rounds x grows by 6,
    // from 1 to 7.
    lift.GetNode().SetPosition(lift.GetNode().Position() + step);
    capsule.Move(step);  // carried
    Step(capsule, {}, fall);
    EXPECT_TRUE(capsule.IsGrounded()) << i;
    EXPECT_NEAR(Feet(capsule).y, lift.GetNode().Position().y + 0.5f, 0.01f) << i;
  }
  EXPECT_NEAR(Feet(capsule).x, 7, 0.01f);
  // Nobody carries it now: the rising floor still lifts it.
  for (int i = 0; i < 50; ++i) {
    // Now each frame uses up the whole skin gap, and the capsule has only its own Move to get
    // clear. The tolerance is one such rise and a centimetre.
    lift.GetNode().SetPosition(lift.GetNode().Position() + Vec3(0, 0.05f, 0));
    Step(capsule, {}, fall);
  }
  EXPECT_NEAR(Feet(capsule).y, lift.GetNode().Position().y + 0.5f, 0.06f);
}

TEST_F(CharacterCapsuleTest, StandsUpOnlyWhereThereIsRoom) {
  Ground();
  Box({0, 1.75f, 10}, {4, 1, 6});  // 1.25 m above the ground
  CharacterCapsule& capsule = Walker({0, 0, 4});
  Walk(capsule, {0, 0, 2}, 3);
  EXPECT_LT(Feet(capsule).z, 7);
  // 1.1 m and a skin at both ends need 1.2 m, which fits below the 1.25 m.
  ASSERT_TRUE(capsule.SetHeight(1.1f));
  // The capsule shrank around its centre, which lifted its feet by (1.8 - 1.1) / 2 = 0.35 m. This
  // puts them back on the ground.
  capsule.GetNode().SetPosition(capsule.GetNode().Position() - Vec3(0, 0.35f, 0));
  Walk(capsule, {0, 0, 2}, 2);
  EXPECT_GT(Feet(capsule).z, 8);
  // A refusal must leave the height as it was. The roof ends at z 13, and the next walk of 8 m
  // leads out from under it.
  EXPECT_FALSE(capsule.SetHeight(1.8f));
  EXPECT_FLOAT_EQ(capsule.Height(), 1.1f);
  Walk(capsule, {0, 0, 2}, 4);
  EXPECT_TRUE(capsule.SetHeight(1.8f));
}

// Remembers only the latest contact, since each new one overwrites both fields.
class Struck : public Component {
 public:
  void OnContactEnter(const Contact& contact) override {
    speed = contact.relativeVelocity, body = contact.other.body;
  }
  Vec3 speed;
  RigidBody* body = nullptr;
};

TEST_F(CharacterCapsuleTest, PushesNothingButFeelsWhatStrikesIt) {
  Ground();
  RigidBody& crate = MovingBox({0, 0.5f, 3}, {1, 1, 1}, 5);
  CharacterCapsule& capsule = Walker({0, 0, 0});
  auto& struck = capsule.GetNode().AddComponent<Struck>();
  Found touched;
  capsule.OnHit.Add([&](const CapsuleHit& hit) {
    // Hits without a body are passed over; otherwise they would replace the crate, as only the
    // last hit is kept.
    if (hit.body) touched = hit;
  });
  Fall fall;
  for (int i = 0; i < 120; ++i) Step(capsule, {0, 0, 3}, fall), Frames(1, kFrame);
  EXPECT_EQ(touched.body, &crate);
  EXPECT_NEAR(crate.Position().z, 3, 0.02f);
  // The crate's near face is at z 2.5. The tolerance of 0.06 takes in the skin gap of 0.05.
  EXPECT_NEAR(Feet(capsule).z, 2.5f - 0.35f, 0.06f);
  // It flies at the height and z of the waiting capsule and needs about a third of a second for
  // the 5 m.
  RigidBody& ball = MovingBox({-5, 1, 2.1f}, {0.4f, 0.4f, 0.4f}, 5);
  ball.SetVelocity({15, 1, 0});
  for (int i = 0; i < 60; ++i) Step(capsule, {}, fall), Frames(1, kFrame);
  EXPECT_EQ(struck.body, &ball);
  EXPECT_NEAR(struck.speed.x, 15, 0.5f);
  EXPECT_LT(ball.Position().x, 0);
}

// Walkers wander for minutes through a made-up city. They must never stand in a wall or below the ground.
TEST_F(CharacterCapsuleTest, NeverEndsUpInsideAnything) {
  Ground();
  // The fixed seed repeats the draws from run to run. One draw more or less changes everything
  // built and walked after it.
  Rng random(7);
  auto between = [&](float low, float high) { return random.Range(low, high); };
  for (int i = 0; i < 350; ++i) {
    Vec3 at(between(-45, 45), 0, between(-45, 45));
    switch (i % 9) {
      case 0:
        Box(at + Vec3(0, 3, 0), {between(2, 8), 6, between(2, 8)}, Quat::Yaw(between(0, 90)));
        break;
      case 1:
        Box(at + Vec3(0, 0.07f, 0), {between(3, 12), 0.14f, 3});
        break;
      case 2:
        for (int j = 0; j < 8; ++j)
          Box(at + Vec3(0, 0.1f + 0.2f * float(j), float(j) * 0.3f), {3, 0.2f, 0.3f});
        break;
      case 3:
        // Tilts up to 70 degrees lie on both sides of slopeLimit, so some of these slabs can be
        // walked on and others act as walls.
        Box(at, {3, 0.4f, 8}, Quat::FromEuler(between(-70, 70), between(0, 360), 0));
        break;
      case 4:
        Box(at + Vec3(0, 1.5f, 0), {0.1f, 3, 6}, Quat::Yaw(between(0, 180)));
        break;
      case 5:
        Box(at + Vec3(0, between(0.5f, 3), 0), {1, 0.3f, 4},
            Quat::FromEuler(0, between(0, 180), between(-40, 40)));
        break;
      case 6: {
        Node& post = Node::Create("post");
        post.SetPosition(at + Vec3(0, 1, 0));
        post.AddComponent<CapsuleCollider>(0.15f, between(1, 4));
        break;
      }
      case 7: {  // a roof of triangles
        Node& roof = Node::Create("roof");
        roof.SetPose(at + Vec3(0, between(0, 2), 0), Quat::Yaw(between(0, 360)));
        std::vector<Vec3> corners = {{-2, 0, -3}, {2, 0, -3}, {0, 1.2f, -3},
                                     {-2, 0, 3},  {2, 0, 3},  {0, 1.2f, 3}};
        std::vector<int> indices = {0, 2, 1, 3, 4, 5, 0, 3, 5, 0, 5, 2, 1, 5, 4, 1, 2, 5, 0, 1, 4, 0, 4, 3};
        roof.AddComponent<MeshCollider>(std::make_shared<CollisionMesh>(corners, indices));
        break;
      }
      case 8: {
        Node& wedge = Node::Create("wedge");
        wedge.SetPose(at, Quat::Yaw(between(0, 360)));
        wedge.AddComponent<ConvexCollider>(
            std::vector<Vec3>{{-1, 0, -2}, {1, 0, -2}, {-1, 0, 2}, {1, 0, 2}, {-1, 1, 2}, {1, 1, 2}});
        break;
      }
    }
  }
  int deep = 0, below = 0, stuck = 0, moves = 0;
  for (int walker = 0; walker < 12; ++walker) {
    Vec3 start;
    Found found[4];
    do {
      // Draws again until the place is free. The probe reaches from 0.02 to 1.88 m and is 3 cm
      // wider than the walker all round, yet stays off the ground, which would otherwise count as
      // a find.
      start = {between(-40, 40), 0, between(-40, 40)};
    } while (
        physics.OverlapCapsule(start + Vec3(0, 0.4f, 0), start + Vec3(0, 1.5f, 0), 0.38f, kAllLayers, found));
    CharacterCapsule& capsule = Walker(start);
    // A layer of its own lets the overlap test below leave out the walker itself.
    capsule.GetNode().layer = 5;
    Fall fall;
    float yaw = 0, up = 0, speed = 4;
    Vec3 anchor = start;
    for (int i = 0; i < 60 * 60; ++i, ++moves) {
      if (i % 40 == 0) yaw = between(0, 360), speed = random.Range(0, 10) == 0 ? 40.0f : between(1, 8);
      // The upward speed is held until the walker is grounded again, while fall.speed works
      // against it: the rise ends after 7 / 20 = 0.35 s, about 1.2 m up.
      if (i % 90 == 0 && capsule.IsGrounded()) up = 7;
      Vec3 way = Quat::Yaw(yaw).Forward() * speed;
      if (Vec3(capsule.GetNode().Position()).Flat().Length() > 60)
        way = -capsule.GetNode().Position().Flat() * 0.2f;
      Step(capsule, way + Vec3(0, up, 0), fall);
      if (capsule.IsGrounded()) up = 0;
      Vec3 center = capsule.GetNode().Position(), half(0, 0.9f - 0.35f, 0);
      // The probe is 2 cm slimmer than the capsule, so a used-up skin or a light touch does not
      // count, only real depth.
      if (physics.OverlapCapsule(center - half, center + half, 0.35f - 0.02f, ~MaskOf(5), found) > 0) ++deep;
      if (Feet(capsule).y < -0.01f) ++below;
      if (i % 1200 == 1199) {
        stuck += (center - anchor).Length() < 0.3f;
        anchor = center;
      }
    }
    // Takes it out of the world, so that it is neither an obstacle for the next walkers nor in the
    // way of their starting places.
    capsule.SetEnabled(false);
  }
  EXPECT_EQ(deep, 0) << "of " << moves;
  EXPECT_EQ(below, 0);
  EXPECT_LE(stuck, 1);
}

}  // namespace
}  // namespace engine
