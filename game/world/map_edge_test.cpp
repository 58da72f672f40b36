/*
 * Drives a jet out of a small map, first sideways and then upwards, and checks how far it gets.
 * The stages share one engine and one body, so each starts where the last one ended.
 */
#include "game/world/map_edge.h"

#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"

namespace world {
namespace {

TEST(MapEdgeTest, AJetAtFullThrustIsTurnedBackGently) {
  engine::test::TestEngine engine;
  engine::Node& jet = engine::Node::Create("Jet");
  jet.AddComponent<engine::BoxCollider>(Vec3(4, 1, 4));
  auto& body = jet.AddComponent<engine::RigidBody>(3000.0f);
  body.SetUsesGravity(false);
  body.SetVelocity({70, 0, 0});
  engine::Node::Create("Edge").AddComponent<MapEdge>(Area{-100, -100, 100, 100}, [&] { return &jet; });
  engine.Seconds(1);
  EXPECT_NEAR(body.Velocity().x, 70, 0.1f) << "inside nothing holds it";
  float farthest = 0;
  for (int i = 0; i < 1000; ++i) {
    body.AddForce({20, 0, 0}, engine::ForceMode::Acceleration);
    engine.Frames(1);
    farthest = std::max(farthest, body.Position().x);
  }
  EXPECT_GT(farthest, 130);
  EXPECT_LT(farthest, 220);

  // Setting the speed on each frame undoes the push, so only the limit on the position holds the
  // jet: 100 + 90 = 190 m.
  for (int i = 0; i < 1000; ++i) {
    body.SetVelocity({20, 0, 0});
    engine.Frames(1);
  }
  EXPECT_LT(body.Position().x, 195) << "what sets its own speed is held too";

  // The same limit upwards: 400 + 90 = 490 m.
  for (int i = 0; i < 1500; ++i) {
    body.SetVelocity({0, 40, 0});
    engine.Frames(1);
  }
  EXPECT_GT(body.Position().y, 400);
  EXPECT_LT(body.Position().y, 500) << "nobody climbs out of the world either";
}

}  // namespace
}  // namespace world
