/*
 * Moves a node one metre a frame to check how far back its trail reaches, that a new life starts
 * without old points, and that the trail runs out when it stops emitting.
 */
#include "engine/render/trail.h"

#include <gtest/gtest.h>

#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"

namespace engine {
namespace {

TEST(TrailRenderer, ReachesBackForItsTimeAndStartsEmptyInANewLife) {
  test::TestEngine engine;
  Node& node = Node::Create("Bolt");
  auto& trail = node.AddComponent<TrailRenderer>();
  trail.time = 0.21f;
  for (int metres = 1; metres <= 50; ++metres) {
    node.SetPosition({0, 0, float(metres)});
    engine.Frames(1);
  }
  EXPECT_EQ(trail.points.front().z, 50);
  // Ten frames back must still lie within 0.21 s, and eleven no longer.
  EXPECT_EQ(trail.points.back().z, 40);

  node.SetActive(false);
  node.SetPosition({100, 0, 0});
  node.SetActive(true);
  engine.Frames(3);
  for (Vec3 point : trail.points) EXPECT_EQ(point, Vec3(100, 0, 0));

  trail.emitting = false;
  engine.Seconds(0.3);
  EXPECT_TRUE(trail.points.empty());
}

}  // namespace
}  // namespace engine
