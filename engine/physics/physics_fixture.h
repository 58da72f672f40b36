#pragma once
// For tests: an engine without a window on a simulated clock, and short ways to put things into its world.

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"

namespace engine {

class PhysicsTest : public testing::Test {
 protected:
  void Frames(int count, double seconds = 0.02) { engine.Frames(count, seconds); }
  void Seconds(double seconds) { engine.Seconds(seconds); }
  static Node& Box(Vec3 position, Vec3 size, const Quat& rotation = {}) {
    Node& node = Node::Create("box");
    node.SetPose(position, rotation);
    node.AddComponent<BoxCollider>(size);
    return node;
  }
  static RigidBody& MovingBox(Vec3 position, Vec3 size, float mass = 1) {
    Node& node = Box(position, size);
    return node.AddComponent<RigidBody>(mass);
  }
  static Node& Ground() { return Box({0, -0.5f, 0}, {400, 1, 400}); }

  test::TestEngine engine;
  Physics& physics = ThePhysics();
};

}  // namespace engine
