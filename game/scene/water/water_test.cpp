#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/particles.h"
#include "engine/testing/test_engine.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/objects/game_objects.h"
#include "game/scene/water/floating_bodies_handler.h"
#include "game/scene/water/water_body.h"
#include "game/scene/water/water_level.h"

namespace scene {
namespace {

using engine::Node;
using engine::RigidBody;

struct FloatingTest : testing::Test {
  struct Ticks : engine::Component {
    explicit Ticks(FloatingBodiesHandler& handler) : handler(handler) {}
    void OnUpdate() override { handler.UpdateFrame(); }
    void OnFixedUpdate() override { handler.FixedUpdateFrame(); }
    FloatingBodiesHandler& handler;
  };
  FloatingTest() {
    WaterLevel::Set(-WaterLevel::SurfaceOffset);
    handler.Init([this] { return &player; }, [this](const RigidBody& body) { return &body == held; });
    player.AddComponent<Ticks>(handler);
  }
  ~FloatingTest() override { WaterLevel::Clear(); }

  // A cube of one metre.
  static RigidBody& Drop(float x, float height) {
    Node& node = Node::Create("Crate");
    node.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerDynamics);
    node.SetPosition({x, height + 0.5f, 0});
    node.AddComponent<engine::BoxCollider>();
    return node.AddComponent<RigidBody>(20);
  }
  static int Drops() {
    int count = 0;
    for (auto* system : GameObjects::GetSceneObjects<engine::ParticleSystem>()) count += system->Count();
    return count;
  }

  engine::test::TestEngine running;
  Node& player = Node::Create("Player");
  RigidBody* held = nullptr;
  FloatingBodiesHandler handler{
      engine::TheContent().Find<FloatingBodiesConfig>("settings/floating")->Settings};
};

TEST_F(FloatingTest, ThingsFloatByTheirDensity) {
  RigidBody &crate = Drop(0, 0.05f), &anchor = Drop(3, 0.05f);
  anchor.GetNode().AddComponent<WaterBody>(2);
  held = &Drop(6, 0.05f);
  running.Seconds(0.5);
  EXPECT_EQ(Drops(), 0) << "they were put in gently";
  EXPECT_LT(held->Velocity().y, -4.5f) << "the water leaves it alone";
  running.Seconds(7);
  float underWater = 0;
  for (int i = 0; i < 10; ++i) {  // over one wave
    running.Seconds(0.314);
    underWater += (0.5f - crate.Position().y) / 10;
  }
  EXPECT_NEAR(underWater, 0.6f, 0.04f);
  EXPECT_LT(anchor.Position().y, -5);
  EXPECT_GT(anchor.Velocity().y, -2);

  player.SetPosition({60, 0, 0});
  running.Seconds(3);
  EXPECT_NEAR(0.5f - crate.Position().y, 0.6f, 0.15f) << "left behind, it stays afloat";
}

TEST_F(FloatingTest, WhatFallsInSplashes) {
  RigidBody& crate = Drop(0, 2);
  ASSERT_TRUE(running.RunUntil([&] { return crate.Position().y < 0; }));
  EXPECT_GT(Drops(), 0);
}

}  // namespace
}  // namespace scene
