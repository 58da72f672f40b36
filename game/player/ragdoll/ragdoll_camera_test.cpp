/*
 * Checks that the camera keeps its distance and stays on its side of a wall when a body beside
 * that wall turns back from it.
 */
#include "game/player/ragdoll/ragdoll_camera.h"

#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"
#include "game/core/base/tags_layers.h"

namespace player {
namespace {

using engine::Node;
using engine::Vec3;

TEST(RagdollCameraTest, WhoBouncesOffAHouseStaysInView) {
  engine::test::TestEngine engine;
  Node& house = Node::Create("House");
  house.layer = core::TagsLayers::LayerIndex("ImportantBuildings");
  house.SetPosition({0, 5, 2.5f});
  house.AddComponent<engine::BoxCollider>(Vec3(20, 10, 4));
  auto& camera = Node::Create("Camera").AddComponent<RagdollCamera>(Node::Create("Target"));
  // The house fills z from 0.5 to 4.5, so the body is 0.3 m from its wall.
  const Vec3 body(0, 0.5f, 0.2f);
  camera.StartTracking(body, Vec3::Forward());
  for (int i = 0; i < 120; ++i) {
    engine.Frames(1);
    // The body stays put and just its speed changes: after 20 frames the heading flips, which asks
    // for a place inside the house, and from frame 61 on it is locked.
    camera.Track(body, Vec3::Forward() * (i < 20 ? 3.0f : -1.0f), i > 60);
    camera.Advance(float(engine::test::TestEngine::kFrame));
    EXPECT_GT(Vec3::Distance(camera.GetNode().Position(), body), 3) << "in frame " << i;
    EXPECT_LT(camera.GetNode().Position().z, 0.5f) << "in frame " << i;
  }
}

}  // namespace
}  // namespace player
