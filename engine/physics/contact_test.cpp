/*
 * Lets small scenes run in the physics world and checks contacts, queries and excluded layers
 * against numbers that can be worked out by hand. A test sets up bodies or a StaticSet, advances
 * time with Frames or Seconds, then reads positions, velocities, hits or the counters of a
 * Listener. The sums take a frame as 0.02 s, so 50 frames make a second.
 */
#include "engine/base/rng.h"
#include "engine/physics/joint.h"
#include "engine/physics/physics_fixture.h"
#include "engine/physics/static_set.h"

namespace engine {
namespace {

using ContactTest = PhysicsTest;

struct Listener : Component {
  void OnContactEnter(const Contact& contact) override {
    ++entered, other = contact.other.collider, speed = contact.relativeVelocity.Length();
  }
  void OnContactExit(const Contact&) override { ++left; }
  int entered = 0, left = 0;
  Ref<Collider> other;
  float speed = 0;
};

// A flat strip along z of squares of 2 m, 20 m long.
std::shared_ptr<CollisionMesh> Paving() {
  std::vector<Vec3> corners;
  std::vector<int> indices;
  for (float z = 0; z < 20; z += 2) {
    for (float x = -6; x < 6; x += 2) {
      int first = int(corners.size());
      corners.insert(corners.end(), {{x, 0, z}, {x, 0, z + 2}, {x + 2, 0, z + 2}, {x + 2, 0, z}});
      for (int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
    }
  }
  return std::make_shared<CollisionMesh>(corners, indices);
}

TEST_F(ContactTest, ABoxGlidesOverTrianglesAndTheSeamsOfMeshesWithoutAHop) {
  StaticSet road;
  for (float z = 0; z < 200; z += 20) road.AddMesh({{0, 0, z}, {}}, Paving(), 0);
  road.Show();
  RigidBody& box = MovingBox({0.3f, 0.51f, 3}, {1.8f, 1, 4}, 1200);
  box.GetNode().Require<BoxCollider>().SetMaterial({.friction = 0, .frictionWins = true});
  Seconds(1);
  constexpr float kSpeed = 100 / 3.6f;
  box.SetVelocity({0, 0, kSpeed});
  // At 27.8 m/s the box goes about 167 m in these 6 s and ends near z = 170, still on the road.
  // The height is checked after each frame, as a hop would be over by the end.
  for (int i = 0; i < 300; ++i) {
    Frames(1);
    ASSERT_NEAR(box.Position().y, 0.5f, 0.03f) << "at " << box.Position().z;
  }
  EXPECT_NEAR(box.Velocity().z, kSpeed, 0.3f);
  EXPECT_NEAR(box.Position().x, 0.3f, 0.3f);
}

// As a player does who looks at his feet with something in his hands, and throws it.
TEST_F(ContactTest, NothingGoesThroughTheGroundThatIsPressedAgainstItAndThrown) {
  StaticSet yard;
  for (float z : {-40, -20, 0, 20}) {
    for (float x : {-24, -12, 0, 12, 24}) yard.AddMesh({{x, 0, z}, {}}, Paving(), 0);
  }
  yard.Show();
  Rng random(1);
  constexpr int kThings = 400, kOwnLayer = 4;
  std::vector<RigidBody*> things;
  for (int i = 0; i < kThings; ++i) {
    const Vec3 at(random.Range(-12.0f, 12.0f), 0.5f, random.Range(-12.0f, 12.0f));
    RigidBody& thing = MovingBox(at, {0.32f, 0.3f, random.Range(0.2f, 0.6f)});
    thing.GetNode().layer = kOwnLayer;
    thing.SetExcludedLayers(MaskOf(kOwnLayer));
    thing.SetContinuous(true);
    auto& hand = Node::Create("Hand").AddComponent<RigidBody>();
    hand.SetKinematic(true);
    // The hand ends up 0.3 to 1.1 m below the thing's centre, mostly under the ground, so the
    // spring presses the thing down.
    hand.GetNode().SetPosition(at + Vec3(random.Range(-0.5f, 0.5f), random.Range(-1.1f, -0.3f), 0));
    auto& grip = thing.GetNode().AddComponent<SpringJoint>();
    grip.spring = 2000, grip.damper = 500, grip.massScale = 0.5f;
    grip.SetConnectedBody(&hand);
    // Without this the joint would take the anchor's present place as the matching point, and the
    // spring would start with no stretch.
    grip.SetConnectedAnchor({});
    things.push_back(&thing);
  }
  // The thinnest thing measures 0.2 m, so its centre rests at least 0.1 m up; lower than 0.05 m
  // means that it has sunk in.
  auto countSunk = [&](float depth) {
    return std::ranges::count_if(things, [&](RigidBody* thing) { return thing->Position().y < depth; });
  };
  Seconds(1);
  EXPECT_EQ(countSunk(0.05f), 0);
  for (RigidBody* thing : things) {
    thing->GetNode().RemoveComponent(thing->GetNode().Require<SpringJoint>());
    thing->AddForce(Quat::FromEuler(random.Range(45.0f, 90.0f), random.Range(0.0f, 360.0f), 0).Forward() *
                    600);
  }
  Seconds(1);
  EXPECT_EQ(countSunk(0.05f), 0);
}

// Far from the origin the numbers are coarse, and long thin triangles make that worse.
TEST_F(ContactTest, WhatRestsOnTheGroundIsNeverGluedToIt) {
  constexpr Vec3 kFar(800, 0.15f, -1500);
  std::vector<Vec3> corners;
  std::vector<int> indices;
  for (float z = 0; z < 100; z += 2) {
    int first = int(corners.size());
    corners.insert(corners.end(), {{0, 0, z}, {0, 0, z + 2}, {100, 0, z + 2}, {100, 0, z}});
    for (int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
  }
  StaticSet runway;
  runway.AddMesh({kFar, {}}, std::make_shared<CollisionMesh>(corners, indices), 0);
  runway.Show();
  std::vector<RigidBody*> skids;
  for (int i = 0; i < 200; ++i) {
    // The last row lies at z = 88.8 and the farthest skid reaches x = 93.7, so all of them start
    // on the runway.
    const Vec3 at(5 + float(i % 14) * 6.7f, 0.2f, 3 + float(i / 14) * 6.13f);
    skids.push_back(&MovingBox(kFar + at, {3.1f, 0.4f, 0.2f}, 500));
  }
  auto push = [&](float up, int frames) {
    for (int i = 0; i < frames; ++i, Frames(1)) {
      for (RigidBody* skid : skids) skid->AddForce({0, up, 0}, ForceMode::Acceleration);
    }
  };
  push(-10, 50);
  // Upwards with 20 against some 9.8 of gravity for 0.5 s gives about 5 m/s; a skid below 4.5 was
  // held back by the ground.
  push(20, 25);
  EXPECT_EQ(std::ranges::count_if(skids, [](RigidBody* skid) { return skid->Velocity().y < 4.5f; }), 0);
}

// Puts a plain box at x = 5 and one from a StaticSet at x = 0 through the same queries. The plain
// one goes first, so that house is left holding the collider of the set.
TEST_F(ContactTest, AHouseAnswersAsACrateDoes) {
  StaticSet city;
  city.AddBox({{0, 0, 10}, {}}, {2, 2, 2}, 3);
  city.Show();
  Box({5, 0, 10}, {2, 2, 2}).layer = 3;
  Collider& probe = Box({0, 50, 0}, {1, 1, 1}).Require<Collider>();
  Ref<Collider> house;
  for (float x : {5.0f, 0.0f}) {
    Hit hit;
    ASSERT_TRUE(physics.Raycast({x, 0, 0}, {0, 0, 1}, 20, kAllLayers, &hit));
    Collider& collider = *hit.collider;
    EXPECT_TRUE(collider.IsActive());
    EXPECT_EQ(collider.GetNode().layer, 3);
    EXPECT_EQ(collider.AttachedBody(), nullptr);
    EXPECT_NEAR(collider.GetBounds().max.x, x + 1, 0.01f);
    EXPECT_NEAR(collider.ClosestPoint({x, 9, 10}).y, 1, 0.01f);
    EXPECT_TRUE(collider.Raycast({x, 9, 10}, {0, -1, 0}, 20));
    Vec3 push;
    Pose pose{collider.GetNode().Position(), collider.GetNode().Rotation()};
    // The probe's underside is at 1.25 - 0.5 = 0.75 and the top of the crate at 1, so the way out
    // is 0.25 m up.
    ASSERT_TRUE(physics.Penetrates(probe, {{x, 1.25f, 10}, {}}, collider, pose, &push));
    EXPECT_NEAR(push.y, 0.25f, 0.02f);
    house = &collider;
  }
  Frames(2);
  EXPECT_EQ(physics.OverlapSphere({0, 0, 10}, 1, kAllLayers).at(0).collider, house.Get());
  city.Hide();
  Frames(1);
  EXPECT_FALSE(house);
}

// The car starts at z = 0, passes through the person at z = 5 and must end at 10 with its rear at
// 8, clear of the person: one touch begins and one ends.
TEST_F(ContactTest, ABodyThatOnlyReportsStopsNothingAndHearsOfKinematicBodiesToo) {
  for (bool isKinematic : {false, true}) {
    float x = isKinematic ? 10 : 0;
    RigidBody& person = MovingBox({x, 0, 5}, {0.5f, 2, 0.5f});
    person.SetKinematic(true);
    auto& listener = person.GetNode().AddComponent<Listener>();
    Seconds(3);
    person.SetOnlyReportsContacts(true);
    RigidBody& car = MovingBox({x, 0, 0}, {2, 1, 4}, 1000);
    car.SetUsesGravity(false);
    car.SetKinematic(isKinematic);
    car.SetVelocity({0, 0, 10});
    for (int i = 0; i < 50; ++i) {
      if (isKinematic) car.MovePosition(car.Position() + Vec3(0, 0, 0.2f));
      Frames(1);
    }
    EXPECT_NEAR(car.Position().z, 10, 0.3f);
    EXPECT_EQ(listener.entered, 1);
    EXPECT_EQ(listener.left, 1);
    EXPECT_NEAR(listener.speed, 10, 0.1f);
  }
}

// At 70 m/s the shot moves 1.4 m in a step, more than a piece of the wall is thick, so the sweep
// has to respect the exclusion too. It is set on the wall only, not on the shot.
TEST_F(ContactTest, ASweptBodyPassesThroughABodyOfSeveralPiecesThatExcludesIt) {
  RigidBody& wall = MovingBox({0, 0, 10}, {4, 4, 1});
  wall.GetNode().AddComponent<BoxCollider>(Vec3(4, 4, 1), Vec3(0, 0, 2));
  wall.SetKinematic(true);
  wall.SetExcludedLayers(MaskOf(0));
  RigidBody& shot = MovingBox({}, {0.2f, 0.2f, 0.2f});
  shot.SetUsesGravity(false);
  shot.SetContinuous(true);
  shot.SetVelocity({0, 0, 70});
  Seconds(0.5);
  EXPECT_NEAR(shot.Velocity().z, 70, 0.1f);
}

// The box first rests for 3 s, so the exclusion has to undo a contact that exists. A free fall of
// 1 s is about 4.9 m, well past -3.
TEST_F(ContactTest, ABodyFallsThroughTheLayersThatItExcludes) {
  Ground().layer = 4;
  RigidBody& box = MovingBox({0, 0.5f, 0}, {1, 1, 1});
  Seconds(3);
  EXPECT_NEAR(box.Position().y, 0.5f, 0.02f);
  box.SetExcludedLayers(MaskOf(4));
  Seconds(1);
  EXPECT_LT(box.Position().y, -3);
}

// Moves a sphere 2 m up through its car in 50 frames; the car's touch with the ground must neither
// end nor begin anew. The ray then meets the sphere's top at 0.5 + 2 + 0.2 = 2.7 m.
TEST_F(ContactTest, AColliderMovesWithinItsBodyAndKeepsItsContacts) {
  Ground();
  RigidBody& car = MovingBox({0, 0.5f, 0}, {2, 1, 4}, 1000);
  car.SetCenterOfMass({});
  auto& listener = car.GetNode().AddComponent<Listener>();
  Node& rim = Node::Create("rim", &car.GetNode());
  auto& sphere = rim.AddComponent<SphereCollider>(0.2f);
  for (int i = 1; i <= 50; ++i) {
    rim.SetLocalPosition({0, 0.04f * float(i), 0});
    Frames(1);
  }
  Hit hit;
  ASSERT_TRUE(physics.Raycast({0, 9, 0}, {0, -1, 0}, 20, kAllLayers, &hit));
  EXPECT_EQ(hit.collider, &sphere);
  EXPECT_NEAR(hit.point.y, 2.7f, 0.03f);
  EXPECT_EQ(listener.entered, 1);
  EXPECT_EQ(listener.left, 0);
}

// The boxes are made from far to near, so hits in rising distance do not just follow the order of
// creation. The cast's front is at 0.25 and the first face at 0.75, hence 0.5; the fourth box
// would need 3.5 m and the cast ends at 3.
TEST_F(ContactTest, CastsAndOverlapsFindAllThatIsThere) {
  for (int i = 0; i < 100; ++i) Box({0, 0, 100 - float(i)}, {0.5f, 0.5f, 0.5f});
  EXPECT_EQ(physics.OverlapSphere({0, 0, 50}, 60, kAllLayers).size(), 100u);
  Hit hits[8];
  ASSERT_EQ(physics.BoxCastAll({1, 0, 0}, {1, 1, 0.25f}, {}, {0, 0, 1}, 3, kAllLayers, hits), 3);
  for (int i = 0; i < 3; ++i) EXPECT_NEAR(hits[i].distance, float(i) + 0.5f, 0.02f);
}

}  // namespace
}  // namespace engine
