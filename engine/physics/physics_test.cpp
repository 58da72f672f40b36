/*
 * Builds small worlds, lets simulated frames pass and compares the outcome with formulas, geometry
 * or the callbacks that components received. Most tests use the fixture's engine and its default
 * frame of 0.02 s, the length of one physics step, so speeds and distances can be worked out by
 * hand. Changes made through nodes and bodies are often checked before the next frame, because
 * queries must see them at once, while contacts and triggers need steps to be reported. The last
 * two tests check no single feature: one makes random changes in a fixed sequence, the other
 * compares two equal runs.
 */
#include "engine/physics/physics.h"

#include "engine/base/rng.h"
#include "engine/physics/joint.h"
#include "engine/physics/physics_fixture.h"
#include "engine/physics/static_set.h"

namespace engine {
namespace {

// Passes when the distance between the two is strictly below e. On failure `a` is evaluated again
// for the message, so it should have no side effects. Vectors are written as Vec3(1, 0, 0), since
// commas within braces would split the macro's arguments.
#define EXPECT_NEAR_VEC(a, b, e) \
  EXPECT_LT((Vec3(a) - Vec3(b)).Length(), e) << (a).x << " " << (a).y << " " << (a).z

TEST_F(PhysicsTest, ForcesDragAndTurnsFollowTheirFormulas) {
  // Without gravity the velocities come from the forces of the test alone.
  physics.SetGravity({});
  RigidBody& body = MovingBox({}, {1, 1, 1}, 2);
  body.AddForce({100, 0, 0});  // lasts one step
  Frames(1);
  // 100 N for 0.02 s on 2 kg gives 1 m/s. The next five frames must leave it there, which shows
  // that the force was spent in one step.
  EXPECT_NEAR(body.Velocity().x, 100 * 0.02f / 2, 1e-4f);
  Frames(5);
  EXPECT_NEAR(body.Velocity().x, 1, 1e-4f);
  body.AddForce({0, 6, 0}, ForceMode::Impulse);
  // An impulse of 6 on 2 kg is 3 m/s, and it shows at once, before a frame has passed.
  EXPECT_NEAR(body.Velocity().y, 3, 1e-4f);
  body.SetDrag(3);
  Frames(1);
  // One step of drag takes 3 * 0.02 = 6 % of the speed: 3 becomes 2.82.
  EXPECT_NEAR(body.Velocity().y, 3 * (1 - 3 * 0.02f), 1e-3f);
  // Angular drag would slow the turn that follows and leave it short of 90 degrees.
  body.SetDrag(0), body.SetAngularDrag(0);
  body.SetVelocity({});

  // A quarter turn a second about y leads from +z towards +x.
  body.GetNode().SetPose({}, {});
  body.SetAngularVelocity({0, kPi / 2, 0});
  Seconds(1);
  EXPECT_NEAR_VEC(body.GetNode().Forward(), Vec3(1, 0, 0), 0.05f);
  body.SetAngularVelocity({});
  // Pushed to the left behind its centre it turns to the right.
  body.AddForceAtPosition({-1, 0, 0}, body.GetNode().ToWorld({0, 0, -0.5f}), ForceMode::Impulse);
  EXPECT_GT(body.AngularVelocity().y * -Vec3::Cross({0, 0, 0.5f}, {1, 0, 0}).y, -10);
}

TEST_F(PhysicsTest, ThingsFallRestSleepAndWake) {
  Ground();
  RigidBody& body = MovingBox({0, 3, 0}, {1, 1, 1});
  Seconds(0.5);
  // The formula gives a fall of 1.226 m. Stepping that updates the speed before the place falls
  // 1.275 m in 25 steps, and the tolerance has room for these 5 cm.
  EXPECT_NEAR(body.Position().y, 3 - 0.5f * 9.81f * 0.25f, 0.06f);
  Seconds(5);
  // The ground's top is at y = 0, so a cube of 1 m rests with its centre at 0.5.
  EXPECT_NEAR(body.GetNode().Position().y, 0.5f, 0.03f);
  EXPECT_TRUE(body.IsSleeping());
  // The impulse must wake the sleeping body. At 5 m/s it rises about 0.19 m in two frames, well
  // past the 0.55 asked for.
  body.AddForce({0, 5, 0}, ForceMode::Impulse);
  Frames(2);
  EXPECT_GT(body.Position().y, 0.55f);
  Seconds(5);

  // What it rests on goes away.
  Node& table = Box({20, 0.5f, 0}, {2, 1, 2});
  // Starts 10 cm above the table top at y = 1, so it lands softly and can fall asleep.
  RigidBody& cup = MovingBox({20, 1.2f, 0}, {0.2f, 0.2f, 0.2f});
  Seconds(4);
  ASSERT_TRUE(cup.IsSleeping());
  // A sleeping body is not simulated, so losing its support has to wake it; otherwise the cup
  // would hang at 1.1.
  table.Destroy();
  Seconds(1);
  EXPECT_LT(cup.Position().y, 0.3f);
}

TEST_F(PhysicsTest, NodesShowThePoseBetweenStepsAndQueriesTheTrueOne) {
  physics.SetGravity({});
  RigidBody& body = MovingBox({}, {1, 1, 1});
  // 10 m/s is 0.2 m in a step, the distance over which the node is interpolated.
  body.SetVelocity({0, 0, 10});
  Frames(1);
  Frames(1);
  float truth = body.Position().z;
  Frames(1, 0.01);  // half a step: nothing moved, but the picture goes on
  EXPECT_FLOAT_EQ(body.Position().z, truth);
  // Half a step past the last one the node is shown halfway between the last two poses, 0.1 m
  // behind the body.
  EXPECT_NEAR(body.GetNode().Position().z, truth - 0.1f, 0.001f);
  Hit hit;
  ASSERT_TRUE(physics.Raycast({0, 0, -5}, {0, 0, 1}, 20, kAllLayers, &hit));
  // The near face of the body's true pose. Measured on the shown pose it would be 0.1 m closer.
  EXPECT_NEAR(hit.point.z, truth - 0.5f, 0.001f);
  // Turning the node alone does not throw the body back.
  body.GetNode().SetRotation(Quat::Yaw(30));
  EXPECT_FLOAT_EQ(body.Position().z, truth);
  // Setting the position does move the body, and the ray below finds it there without a frame in
  // between.
  body.GetNode().SetPosition({0, 50, 0});
  EXPECT_TRUE(physics.Raycast({0, 60, 0}, {0, -1, 0}, 20));
  EXPECT_FLOAT_EQ(body.Position().y, 50);
}

TEST_F(PhysicsTest, QueriesFindWhatTheirLayersShow) {
  Node& near = Box({0, 0, 5}, {1, 1, 1}, Quat::Yaw(45));
  Node& far = Box({0, 0, 10}, {1, 1, 1});
  near.layer = 3;
  Node& trigger = Box({0, 0, 2}, {1, 1, 1});
  // It stands in front of both solid boxes, so queries that ignore triggers have to look through
  // it.
  trigger.GetComponent<Collider>()->SetTrigger(true);

  Hit hit;
  ASSERT_TRUE(physics.Raycast({}, {0, 0, 2}, 20, kAllLayers, &hit));
  EXPECT_EQ(hit.node, &near);
  EXPECT_EQ(hit.layer, 3);
  // Turned by 45 degrees the box points an edge at the ray: half its diagonal is 0.707, so the hit
  // is at 4.293. The direction of length 2 must not change that distance.
  EXPECT_NEAR(hit.distance, 5 - std::sqrt(0.5f), 1e-3f);
  // Clears bit 3 alone, so the ray passes the near box and reaches the far one.
  ASSERT_TRUE(physics.Raycast({}, {0, 0, 1}, 20, ~MaskOf(3), &hit));
  EXPECT_EQ(hit.node, &far);
  EXPECT_NEAR_VEC(hit.normal, Vec3(0, 0, -1), 1e-4f);
  ASSERT_TRUE(physics.Raycast({}, {0, 0, 1}, 20, kAllLayers, &hit, Triggers::Include));
  EXPECT_EQ(hit.node, &trigger);
  EXPECT_FALSE(physics.Raycast({0, 0, 10}, {0, 0, 1}, 20)) << "a ray that starts inside";
  Hit all[4];
  // Two solid boxes out of three, as the trigger is ignored by default.
  EXPECT_EQ(physics.RaycastAll({}, {0, 0, 1}, 20, kAllLayers, all), 2);
  EXPECT_EQ(all[1].node, &far);

  ASSERT_TRUE(physics.SphereCast({0, 0, 20}, 0.5f, {0, 0, -1}, 20, kAllLayers, &hit));
  // The centre travels from z = 20 to 11, half a metre short of the face at 10.5.
  EXPECT_NEAR(hit.distance, 9, 1e-3f);
  EXPECT_NEAR_VEC(hit.point, Vec3(0, 0, 10.5f), 1e-3f);
  ASSERT_TRUE(physics.CapsuleCast({0, -3, 20}, {0, -1, 20}, 0.6f, {0, 0, -1}, 20, kAllLayers, &hit));
  // The upper sphere's centre is 0.5 below the box's edge, so with radius 0.6 it touches when
  // still 0.33 in front of the face: 9.5 - 0.33 = 9.17. Against a flat face it would be 8.9.
  EXPECT_GT(hit.distance, 9) << "it meets the lower edge";
  // The sphere's lowest point is at 0.6 and passes 0.1 above the boxes.
  EXPECT_FALSE(physics.SphereCast({0, 0.9f, 20}, 0.3f, {0, 0, -1}, 20));

  Found found[8];
  // Reaches from 5.4 to 9.6 and so touches the near box's edge at 5.707 and the far box's face at
  // 9.5. The box query below ends at 9.4 and misses the far one.
  EXPECT_EQ(physics.OverlapSphere({0, 0, 7.5f}, 2.1f, kAllLayers, found), 2);
  EXPECT_EQ(physics.OverlapBox({0, 0, 7.5f}, {0.1f, 0.1f, 1.9f}, {}, kAllLayers, found), 1);
  // More than one collider is in reach, but the buffer's size limits the number.
  EXPECT_EQ(physics.OverlapSphere({0, 0, 5}, 10, kAllLayers, std::span(found, 1)), 1);

  Collider& box = *far.GetComponent<Collider>();
  EXPECT_NEAR_VEC(box.ClosestPoint({3, 0.2f, 10}), Vec3(0.5f, 0.2f, 10), 1e-3f);
  // A point inside is its own closest point; one outside is brought to the surface.
  EXPECT_NEAR_VEC(box.ClosestPoint({0.1f, 0.2f, 10}), Vec3(0.1f, 0.2f, 10), 1e-3f);
  far.SetLocalScale({4, 1, 1});
  // Four times the width puts the side at x = 2, and the collider follows the scale without a
  // frame.
  EXPECT_NEAR_VEC(box.ClosestPoint({3, 0, 10}), Vec3(2, 0, 10), 1e-3f);
  far.Destroy();
  // A destroyed node disappears from queries at once.
  EXPECT_EQ(physics.OverlapSphere({0, 0, 10}, 1, kAllLayers, found), 0);

  Vec3 push;
  SphereCollider& ball = Node::Create("ball").AddComponent<SphereCollider>(1.0f);
  ASSERT_TRUE(physics.Penetrates(ball, {{0, 1.2f, 0}, {}}, box, {{}, {}}, &push));
  // Radius 1 and half height 0.5 add up to 1.5, so at a height of 1.2 they overlap by 0.3 and up
  // is the shortest way out. At 1.6 there is a gap of 0.1.
  EXPECT_NEAR_VEC(push, Vec3(0, 0.3f, 0), 0.02f);
  EXPECT_FALSE(physics.Penetrates(ball, {{0, 1.6f, 0}, {}}, box, {{}, {}}));
}

// Keeps what it was told. `contacts` and `triggers` go up on enter and down on exit, so they tell
// how many touches last now; the other fields keep the latest enter, and `stays` just grows.
class Witness : public Component {
 public:
  void OnContactEnter(const Contact& contact) override {
    ++contacts;
    other = contact.other;
    // Reads the first point, so a contact must come with at least one when it begins.
    normal = contact.points[0].normal, speed = contact.relativeVelocity, impulse = contact.impulse;
  }
  void OnContactExit(const Contact&) override { --contacts; }
  void OnTriggerEnter(Collider& collider) override { ++triggers, last = &collider; }
  void OnTriggerStay(Collider&) override { ++stays; }
  void OnTriggerExit(Collider&) override { --triggers; }
  int contacts = 0, triggers = 0, stays = 0;
  Found other;
  Vec3 normal, speed, impulse;
  Collider* last = nullptr;
};

TEST_F(PhysicsTest, BothSidesOfAnImpactLearnOfIt) {
  Node& ground = Ground();
  ground.layer = 4;
  auto& below = ground.AddComponent<Witness>();
  RigidBody& body = MovingBox({0, 2, 0}, {1, 1, 1}, 3);
  auto& above = body.GetNode().AddComponent<Witness>();
  Seconds(1);
  EXPECT_EQ(above.contacts, 1);
  EXPECT_EQ(above.other.node, &ground);
  EXPECT_EQ(above.other.layer, 4);
  EXPECT_EQ(below.other.body, &body);
  // The normal points towards the one who is told, so the two sides get opposite ones.
  EXPECT_NEAR_VEC(above.normal, Vec3(0, 1, 0), 0.01f);
  EXPECT_NEAR_VEC(below.normal, Vec3(0, -1, 0), 0.01f);
  // A fall of 1.5 m ends at sqrt(2 * 9.81 * 1.5) = 5.42 m/s. It is the other's speed as seen from
  // the listener, hence upwards for the falling box and downwards for the ground.
  EXPECT_NEAR(above.speed.y, 5.4f, 0.3f) << "the speed before the impact";
  EXPECT_NEAR(below.speed.y, -5.4f, 0.3f);
  // Stopping 3 kg at 5.4 m/s takes about 16, so 12 leaves some room.
  EXPECT_GT(above.impulse.y, 3 * 4);
  body.GetNode().SetPosition({0, 5, 0});
  Frames(2);
  // The jump away must still bring the exit, or the count would stay at 1.
  EXPECT_EQ(above.contacts, 0);
}

TEST_F(PhysicsTest, TriggersNoticeBodiesCapsulesAndChildren) {
  Node& zone = Box({}, {4, 4, 4});
  zone.GetComponent<Collider>()->SetTrigger(true);
  auto& seen = zone.AddComponent<Witness>();
  physics.SetGravity({});
  RigidBody& car = MovingBox({0, 0, -10}, {1, 1, 1});
  Node& door = Node::Create("door", &car.GetNode());
  // The door has no body of its own and so belongs to the car's; a listener on the car's node
  // hears of the door's touches too.
  door.AddComponent<BoxCollider>(Vec3(0.5f, 0.5f, 0.5f));
  door.SetLocalPosition({0, 0, 3});
  auto& felt = car.GetNode().AddComponent<Witness>();
  car.SetVelocity({0, 0, 20});
  // After 0.32 s at 20 m/s the car is at z = -3.6 and the door at -0.6, while the zone begins at
  // -2.
  Seconds(0.32);  // the door is in, the car is not
  EXPECT_EQ(seen.triggers, 1);
  EXPECT_EQ(seen.last, door.GetComponent<Collider>());
  EXPECT_EQ(felt.triggers, 1);
  // After 0.52 s the car is at 0.4 and the door at 3.4, past the zone's end at 2. One exit and one
  // enter leave the count at 1.
  Seconds(0.2);  // the other way round
  EXPECT_EQ(seen.triggers, 1);
  EXPECT_EQ(seen.last, car.GetNode().GetComponent<Collider>());
  EXPECT_GT(seen.stays, 5);
  Seconds(1);
  EXPECT_EQ(seen.triggers, 0);

  Node& walker = Node::Create("walker");
  walker.SetPosition({10, 0, 0});
  // A capsule without a rigid body, moved by its node's position, must set off triggers as well.
  walker.AddComponent<CharacterCapsule>();
  Frames(2);
  EXPECT_EQ(seen.triggers, 0);
  walker.SetPosition({1, 0, 0});
  Frames(2);
  EXPECT_EQ(seen.triggers, 1);
  walker.SetPosition({10, 0, 0});
  Frames(2);
  EXPECT_EQ(seen.triggers, 0);
}

TEST_F(PhysicsTest, LayersAndPairsCanPassThroughEachOther) {
  Ground().layer = 1;
  RigidBody& ghost = MovingBox({0, 1, 0}, {1, 1, 1});
  RigidBody& one = MovingBox({5, 0.5f, 0}, {1, 1, 1});
  RigidBody& other = MovingBox({5, 2, 0}, {1, 1, 1});
  ghost.GetNode().layer = 2;
  physics.SetLayersCollide(1, 2, false);
  Collider &a = *one.GetNode().GetComponent<Collider>(), &b = *other.GetNode().GetComponent<Collider>();
  physics.IgnoreCollision(a, b);
  // Asked with the two swapped: the order of the pair does not matter.
  EXPECT_TRUE(physics.IsCollisionIgnored(b, a));
  Seconds(1);
  EXPECT_LT(ghost.Position().y, -1);
  // The upper box sinks through the lower one and rests on the ground in the same place, as the
  // pair is ignored but the ground is not.
  EXPECT_NEAR(other.Position().y, 0.5f, 0.05f);
  physics.IgnoreCollision(a, b, false);
  Seconds(1);
  // Once they collide again, the overlapping boxes are pushed apart to almost a full width.
  EXPECT_GT((other.Position() - one.Position()).Length(), 0.9f);
}

TEST_F(PhysicsTest, StaticSetsComeAndGoWithTheirTags) {
  Node& cell = Node::Create("cell");
  StaticSet city;
  city.node = &cell;
  for (int i = 0; i < 100; ++i) {
    for (int j = 0; j < 100; ++j)
      city.AddBox({{float(i) * 10, 5, float(j) * 10}, {}}, {6, 10, 6}, 7, uint32_t(i * 100 + j));
  }
  // Two triangles make one square of ground. The order of their corners makes the normal point up,
  // which the ray from above checks.
  auto mesh = std::make_shared<CollisionMesh>(
      std::vector<Vec3>{{-50, 0, -50}, {-50, 0, 1050}, {1050, 0, 1050}, {1050, 0, -50}},
      std::vector<int>{0, 1, 2, 0, 2, 3});
  city.AddMesh({}, mesh, 1, 99999);
  Hit hit;
  // Pieces that were added but not shown are invisible to queries.
  EXPECT_FALSE(physics.Raycast({500, 50, 500}, {0, -1, 0}, 100));
  city.Show();
  ASSERT_TRUE(physics.Raycast({500, 50, 200}, {0, -1, 0}, 100, kAllLayers, &hit));
  // Above x = 500, z = 200 stands the box with i = 50, j = 20, so its tag is 50 * 100 + 20.
  EXPECT_EQ(hit.tag, 5020u);
  EXPECT_EQ(hit.node, &cell);
  EXPECT_EQ(hit.body, nullptr);
  // Between the boxes, which end 3 m from their centres, so the ray goes down to the mesh.
  ASSERT_TRUE(physics.Raycast({505, 50, 205}, {0, -1, 0}, 100, kAllLayers, &hit));
  EXPECT_EQ(hit.tag, 99999u);
  EXPECT_NEAR_VEC(hit.normal, Vec3(0, 1, 0), 1e-4f);
  RigidBody& body = MovingBox({505, 2, 205}, {1, 1, 1});
  Seconds(2);
  EXPECT_NEAR(body.Position().y, 0.5f, 0.05f);
  // The ground goes from under a resting body, which has to notice it and fall.
  city.Hide();
  Seconds(1);
  EXPECT_LT(body.Position().y, -2);
  city.Show();
  // Falling to worldBottom at -100 takes about 4.5 s, one of which has passed, so 6 s leave time
  // for the rescue and for settling.
  Seconds(6);  // it falls out of the world and is brought back
  EXPECT_NEAR(body.Position().y, 0.5f, 0.1f);
}

// The world keeps its things in a tree, and a row makes a deep one.
TEST_F(PhysicsTest, ALongFenceIsFoundToItsLastPost) {
  constexpr int kPosts = 6000;
  StaticSet fence;
  for (int i = 0; i < kPosts; ++i) fence.AddBox({{float(i), 0, 0}, {}}, {0.5f, 2, 0.5f}, 0);
  fence.Show();
  Frames(110);  // sorts them, a few in each step
  int found = 0;
  // The world holds nothing but the posts, so a ray that loses its post in the tree hits nothing
  // and lowers the sum.
  for (int i = 0; i < kPosts; ++i) found += physics.Raycast({float(i), 5, 0}, {0, -1, 0}, 10);
  EXPECT_EQ(found, kPosts);
}

TEST_F(PhysicsTest, JointsHoldSwingAndGive) {
  // A hinge keeps a door at its post.
  RigidBody& door = MovingBox({0.5f, 0, 0}, {1, 2, 0.1f}, 10);
  auto& hinge = door.GetNode().AddComponent<HingeJoint>(Vec3(0, 1, 0));
  // Half the door's width to the side, which puts the hinge at the world's origin, where later
  // checks measure from.
  hinge.SetAnchor({-0.5f, 0, 0});
  hinge.SetLimits(-80, 30);
  // Held in the air by a spring with 10 cm of slack.
  RigidBody& hand = MovingBox({20, 5, 0}, {0.1f, 0.1f, 0.1f});
  hand.SetKinematic(true);
  RigidBody& crate = MovingBox({20, 4.5f, 0}, {0.5f, 0.5f, 0.5f}, 15);
  auto& spring = crate.GetNode().AddComponent<SpringJoint>();
  spring.spring = 2000, spring.damper = 500, spring.maxDistance = 0.1f, spring.massScale = 0.5f;
  spring.SetConnectedBody(&hand);
  spring.SetConnectedAnchor({});
  Seconds(1);
  // The slack ends at 4.9. With massScale 0.5 the spring bears half the weight of 15 kg, 73.6 N,
  // and at 2000 N/m stretches by 3.7 cm.
  EXPECT_NEAR(crate.Position().y, 4.9f - 15 * 0.5f * 9.81f / 2000, 0.01f);
  EXPECT_NEAR_VEC(door.Position(), Vec3(0.5f, 0, 0), 0.01f);
  // Unhindered, 4 rad/s would turn it by 92 degrees in 20 frames, so the limit at 30 comes into
  // play.
  door.SetAngularVelocity({0, 4, 0});
  Frames(20);
  EXPECT_GT(hinge.Angle(), 10) << "from +z towards +x is positive";
  EXPECT_LT(door.Position().z, -0.05f);
  Seconds(2);
  // The limit may give way by up to 3 degrees.
  EXPECT_LT(hinge.Angle(), 33);
  EXPECT_NEAR(door.Position().Length(), 0.5f, 0.02f);
  hinge.SetSpring(200, 40, 15);
  Seconds(3);
  EXPECT_NEAR(hinge.Angle(), 15, 1);

  // A chain of bones hangs from a nail.
  RigidBody* above = nullptr;
  std::vector<RigidBody*> bones;
  for (int i = 0; i < 5; ++i) {
    Node& node = Node::Create("bone");
    node.SetPosition({40, 10 - float(i) * 0.5f, 0});
    node.AddComponent<CapsuleCollider>(0.08f, 0.45f);
    auto& bone = node.AddComponent<RigidBody>(2.0f);
    auto& joint = node.AddComponent<ConeTwistJoint>(Vec3(0, 1, 0), 40.0f, 40.0f, 20.0f);
    // Bones are 0.5 apart, so 0.25 above the centre is the middle between two neighbours.
    joint.SetAnchor({0, 0.25f, 0});
    joint.SetConnectedBody(above);
    above = &bone;
    bones.push_back(&bone);
  }
  // 10 m/s sideways for the lowest bone of 2 kg. The loop checks the spacing in each frame, since
  // a joint could give way for a moment and recover by the end.
  bones[4]->AddForce({20, 0, 0}, ForceMode::Impulse);
  for (int i = 0; i < 100; ++i) {
    Frames(1);
    for (int j = 1; j < 5; ++j)
      EXPECT_NEAR(Vec3::Distance(bones[size_t(j)]->Position(), bones[size_t(j - 1)]->Position()), 0.5f,
                  0.08f);
  }

  // A weak one tears.
  RigidBody& lamp = MovingBox({60, 5, 0}, {1, 1, 1}, 1);
  auto& screw = lamp.GetNode().AddComponent<FixedJoint>();
  screw.SetBreakForce(50);
  Seconds(1);
  EXPECT_NEAR(lamp.Position().y, 5, 0.01f);
  // The lamp's weight of 9.8 N is below the 50 N limit. Stopping 30 m/s within one step would take
  // 1500 N, so this breaks the joint.
  lamp.AddForce({30, 0, 0}, ForceMode::Impulse);
  Seconds(1);
  EXPECT_LT(lamp.Position().y, 4);
}

TEST_F(PhysicsTest, KinematicBodiesCarryAndPush) {
  RigidBody& lift = MovingBox({}, {4, 0.2f, 4});
  lift.SetKinematic(true);
  RigidBody& crate = MovingBox({0, 0.7f, 0}, {1, 1, 1});
  Seconds(3);
  for (int i = 1; i <= 100; ++i) {
    // 2 cm right and 2 cm up in each frame, 1 m/s along both axes; the crate must be lifted and
    // also taken along sideways.
    lift.MovePosition({float(i) * 0.02f, float(i) * 0.02f, 0});
    Frames(1);
  }
  // Lift at (2, 2), plus half its thickness of 0.1 and half the crate's height of 0.5.
  EXPECT_NEAR_VEC(crate.Position(), Vec3(2, 2.6f, 0), 0.1f);
  crate.SetCenterOfMass({0, -0.4f, 0});
  Frames(2);
  // Moving the centre of mass must not move the body: the position stays at 2.6 while the centre
  // of mass goes to 2.2.
  EXPECT_NEAR_VEC(crate.Position(), Vec3(2, 2.6f, 0), 0.1f);
  EXPECT_NEAR(crate.WorldCenterOfMass().y, 2.2f, 0.1f);
}

TEST_F(PhysicsTest, ExplosionsLiftAndWeakenWithDistance) {
  physics.SetGravity({});
  RigidBody& near = MovingBox({2.5f, 0, 0}, {1, 1, 1}, 2);
  RigidBody& far = MovingBox({8.5f, 0, 0}, {1, 1, 1}, 2);
  RigidBody& beyond = MovingBox({12, 0, 0}, {1, 1, 1}, 2);
  for (RigidBody* body : {&near, &far, &beyond}) body->AddExplosionForce(1000, {}, 10, 2);
  Frames(1);
  // The force weakens with the distance to the box's nearest point, not its centre: 2 m of 10
  // leaves 0.8, so 8 m/s. The far box at 8 m keeps 0.2 and gets 2 m/s.
  EXPECT_NEAR(near.Velocity().Length(), 1000 * 0.8f * 0.02f / 2, 0.1f);
  EXPECT_GT(near.Velocity().y, 1);
  EXPECT_NEAR(far.Velocity().Length(), 1000 * 0.2f * 0.02f / 2, 0.1f);
  // Its nearest point is 11.5 m away, outside the radius.
  EXPECT_EQ(beyond.Velocity(), Vec3());
}

// Switches things off while it is told of them.
class Troublemaker : public Component {
 public:
  explicit Troublemaker(Rng& random) : _random(random) {}
  void OnContactEnter(const Contact& contact) override { Strike(contact.other.collider); }
  void OnTriggerEnter(Collider& other) override { Strike(&other); }
  void OnContactStay(const Contact&) override {}
  void OnTriggerExit(Collider&) override {}

 private:
  // Runs inside the callbacks, so nodes vanish or change while the physics is still handing out
  // its reports. One call may hit both sides.
  void Strike(Collider* other) {
    if (_random.Chance(0.2f)) GetNode().SetActive(false);
    if (other && _random.Chance(0.1f)) other->GetNode().Destroy();
    if (other && _random.Chance(0.1f)) other->SetTrigger(!other->IsTrigger());
  }
  Rng& _random;
};

// Whatever is made, moved, hung elsewhere, switched off and destroyed, in whatever order.
TEST_F(PhysicsTest, OutlivesAnyDisorder) {
  Ground();
  // A fixed seed, so that a failure can be repeated.
  Rng random(11);
  std::vector<Ref<Node>> nodes;
  std::vector<std::unique_ptr<StaticSet>> sets;
  auto place = [&] {
    // A small space, so that the things overlap and touch a lot.
    return Vec3(random.Range(-4.0f, 4.0f), random.Range(0.0f, 5.0f), random.Range(-4.0f, 4.0f));
  };
  for (int i = 0; i < 3000; ++i) {
    // A Ref turns empty when its node is gone, also by a parent or a Troublemaker, so the empty
    // ones leave before the next pick.
    std::erase_if(nodes, [](auto& node) { return !node; });
    Node* any = nodes.empty() ? nullptr : nodes[size_t(random.Range(0, int(nodes.size())))].Get();
    Node* other = nodes.empty() ? nullptr : nodes[size_t(random.Range(0, int(nodes.size())))].Get();
    auto* body = any ? any->GetComponent<RigidBody>() : nullptr;
    auto* collider = any ? any->GetComponent<Collider>() : nullptr;
    // With fewer than 20 nodes it creates one. The other cases can therefore rely on `any` and
    // `other` not being null, though the two may be the same node.
    switch (nodes.size() < 20 ? 0 : random.Range(0, 22)) {
      case 0: {
        if (nodes.size() > 80) break;
        Node& node = Node::Create("thing", random.Chance(0.4f) ? any : nullptr);
        node.SetPosition(place());
        if (random.Chance(0.6f)) node.AddComponent<RigidBody>(random.Range(0.5f, 20.0f));
        if (random.Chance(0.5f)) node.AddComponent<BoxCollider>(Vec3(0.5f, 0.5f, 0.5f));
        if (random.Chance(0.3f)) node.AddComponent<SphereCollider>(0.4f, Vec3(0, 0.3f, 0));
        if (random.Chance(0.1f)) node.AddComponent<CharacterCapsule>();
        if (random.Chance(0.3f)) node.AddComponent<Troublemaker>(random);
        nodes.push_back(&node);
        break;
      }
      case 1:
        any->Destroy();
        break;
      case 2:
        any->SetActive(!any->IsActiveSelf());
        break;
      case 3:
        any->SetPosition(place());
        break;
      case 4:
        any->SetLocalScale(Vec3::One() * random.Range(0.5f, 1.5f));
        break;
      case 5:
        // A node cannot hang below its own descendant, as that would close a ring.
        if (!other->IsBelow(*any)) any->SetParent(random.Chance(0.5f) ? other : nullptr);
        break;
      case 6:
        if (body) body->SetKinematic(!body->IsKinematic());
        break;
      case 7:
        if (body) body->SetEnabled(!body->IsEnabled());
        break;
      case 8:
        if (collider) collider->SetEnabled(!collider->IsEnabled());
        break;
      case 9:
        if (collider) collider->SetTrigger(!collider->IsTrigger());
        break;
      case 10:
        if (body && !any->GetComponent<Joint>()) any->RemoveComponent(*body);
        break;
      case 11:
        if (collider) any->RemoveComponent(*collider);
        break;
      case 12:
        if (!body && any->IsActive()) any->AddComponent<RigidBody>();
        break;
      case 13:
        // The other node may have no body, which gives a joint without a second one.
        if (body) any->AddComponent<HingeJoint>().SetConnectedBody(other->GetComponent<RigidBody>());
        break;
      case 14:
        if (body) any->AddComponent<SpringJoint>().SetConnectedBody(other->GetComponent<RigidBody>());
        break;
      case 15:
        if (auto* joint = any->GetComponent<Joint>()) any->RemoveComponent(*joint);
        break;
      case 16:
        if (auto* second = other->GetComponent<Collider>(); collider && second) {
          physics.IgnoreCollision(*collider, *second, random.Chance(0.7f));
        }
        break;
      case 17:
        sets.push_back(std::make_unique<StaticSet>());
        sets.back()->AddBox({place(), {}}, {1, 1, 1}, 0);
        sets.back()->Show();
        // The oldest set is destroyed while still shown, so its pieces must leave the world with
        // it.
        if (sets.size() > 5) sets.erase(sets.begin());
        break;
      case 18:
        if (body) body->MovePosition(place());
        break;
      case 19:
        if (auto* capsule = any->GetComponent<CharacterCapsule>())
          capsule->Move(place() * 0.1f), capsule->SetHeight(random.Range(0.8f, 2.0f));
        break;
      case 20:
        if (body)
          body->AddExplosionForce(500, place(), 5, 1),
              body->SetCenterOfMass({0, random.Range(-0.3f, 0.3f), 0});
        break;
      case 21: {
        Found found[8];
        Hit hit;
        for (int j = physics.OverlapSphere(place(), 2, kAllLayers, found); j-- > 0;) {
          // Also right after nodes were switched off or destroyed, a query must not return them.
          if (found[j].node) EXPECT_TRUE(found[j].node->IsActive());
        }
        if (physics.Raycast(place(), place(), 20, kAllLayers, &hit) && hit.collider)
          EXPECT_TRUE(hit.collider->IsActive());
        break;
      }
    }
    // About half of the changes get no frame of their own, so several pile up before the next
    // step.
    if (random.Chance(0.5f)) Frames(1);
  }
  for (auto& node : nodes) {
    // An infinite or undefined number in the simulation would have spread to the positions by now.
    if (node) EXPECT_TRUE(node->Position().IsFinite());
  }
}

// The same things happen in every run, to the last digit.
TEST(PhysicsRunTest, RepeatsItself) {
  auto run = [] {
    // Made inside the lambda, so each run begins with a new engine and nothing left from the one
    // before.
    test::TestEngine engine;
    Node& ground = Node::Create("ground");
    ground.SetPosition({0, -0.5f, 0});
    ground.AddComponent<BoxCollider>(Vec3(100, 1, 100));
    std::vector<RigidBody*> bodies;
    for (int i = 0; i < 60; ++i) {
      Node& node = Node::Create("crate");
      // Crate 5 stands at (0.9, 2.1, 1.4), turned by 85 degrees. The uneven pile topples into many
      // contacts, where a change of order would show.
      node.SetPose({float(i % 4) * 0.9f, 1 + float(i / 4) * 1.1f, float(i % 3) * 0.7f},
                   Quat::Yaw(float(i) * 17));
      node.AddComponent<BoxCollider>();
      bodies.push_back(&node.AddComponent<RigidBody>());
    }
    // Frames slightly longer than a step leave a changing remainder, so that some frames take two
    // steps and the interpolation is compared too.
    engine.Frames(150, 0.021);
    std::vector<Vec3> places;
    for (RigidBody* body : bodies) places.push_back(body->GetNode().Position());
    return places;
  };
  // Compared exactly, without a tolerance.
  EXPECT_EQ(run(), run());
}

}  // namespace
}  // namespace engine
