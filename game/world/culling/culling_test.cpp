/*
 * Drives the culling handler through a running test engine, with a camera the tests can move, and
 * merges meshes in a small scene. The fixture wires one handler to one shared settings object;
 * Watch adds an object to it, and LookFrom moves the camera and lets a round of the worker pass.
 * The teleport event is used where an answer is wanted without waiting.
 */
#include <gtest/gtest.h>

#include "engine/model/mesh_builder.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/effects.h"
#include "engine/render/material.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/world_bounds.h"
#include "engine/scene/scene.h"
#include "engine/testing/test_engine.h"
#include "game/core/time/worker_settings.h"
#include "game/scene/objects/game_objects.h"
#include "game/testing/routine_host.h"
#include "game/world/culling/auto_culling_manager_data.h"
#include "game/world/culling/culling_handler.h"
#include "game/world/culling/culling_settings.h"
#include "game/world/culling/mesh_combiner.h"

namespace world {
namespace {

using core::CullerType;
using core::DayPeriod;
using engine::Node;
using engine::Vec3;

std::shared_ptr<const engine::Mesh> Cube() {
  engine::MeshBuilder builder;
  builder.Box({}, {2, 2, 2}, 0);
  return std::make_shared<const engine::Mesh>(builder.Take());
}

class CullingTest : public testing::Test {
 protected:
  CullingTest() {
    worker.enabled = true, worker.rate = 0.25f;
    data.cullingWorker = &worker;
    settings.distance = 100;
    // The handler is optional so that it can be built here, after the worker and its data are
    // filled in.
    handler.emplace(host, data);
    // The camera is asked for through a lambda, so assigning the field is enough to move the view.
    handler->Init({[this] { return camera; }, teleported, periodChanged}, {});
    handler->AddListeners();
    handler->Starting();
  }
  // The settings are shared by all watched objects, so the type set here matters while the new one
  // is registered. The parts are built before the entity is added.
  Node& Watch(CullerType type, const Node::Builder& build = [](Node&) {}) {
    settings.cullerType = type;
    Node& node = Node::Build("Thing", nullptr, build);
    handler->Register(&node.AddComponent<CullingEntity>(&settings, node));
    return node;
  }
  void LookFrom(Vec3 position) {
    camera = position;
    // Longer than the worker's 0.25, so that a round falls within it.
    running.Seconds(0.4);
  }

  engine::test::TestEngine running;
  core::WorkerSettings worker;
  AutoCullingManagerData data;
  AutoCullingSettings settings;
  Vec3 camera;
  engine::Event<Vec3> teleported;
  engine::Event<DayPeriod> periodChanged;
  game::test::RoutineHost host;
  std::optional<CullingHandler> handler;
};

TEST_F(CullingTest, ItGoesATenthFartherAwayThanItComesBack) {
  Node& node = Watch(CullerType::Activation);
  // It was off before it was culled, so coming back must not switch it on.
  Node& off = Watch(CullerType::Activation, [](Node& made) { made.SetActive(false); });
  // With a distance of 100 the edges are 110 and 100: 109 is not yet far enough to go, 111 is, 101
  // is still too far to return, and 99 brings it back.
  const std::pair<float, bool> steps[] = {{109, true}, {111, false}, {101, false}, {99, true}};
  for (auto [distance, isShown] : steps) {
    LookFrom({0, distance, 0});
    EXPECT_EQ(node.IsActive(), isShown) << distance;
    EXPECT_FALSE(off.IsActive());
  }
  LookFrom({500, 0, 0});
  teleported({});
  EXPECT_TRUE(node.IsActive());
}

TEST_F(CullingTest, WhatIsSeenIsMeasuredOverTheGroundToItsBox) {
  Node& node = Watch(CullerType::Renderers | CullerType::Colliders, [](Node& made) {
    made.AddComponent<engine::MeshRenderer>(engine::Model::Make(*Cube()));
    made.AddComponent<engine::BoxCollider>(Vec3(40, 1, 1));
  });
  // The collider reaches 20 along x, so the camera is 105 from the box, under 110; the height of
  // 900 doesn't count. From 135 it is 115, and both parts go.
  LookFrom({125, 900, 0});
  EXPECT_TRUE(node.Require<engine::MeshRenderer>().IsEnabled());
  LookFrom({135, 0, 0});
  EXPECT_FALSE(node.Require<engine::MeshRenderer>().IsEnabled() ||
               node.Require<engine::BoxCollider>().IsEnabled());
}

TEST_F(CullingTest, ABodyIsCulledOnlyAtRestAndComesBackAsleep) {
  Node& node = Watch(CullerType::Rigidbodies, [](Node& made) {
    made.AddComponent<engine::BoxCollider>();
    made.AddComponent<engine::RigidBody>();
  });
  auto& body = node.Require<engine::RigidBody>();
  LookFrom({200, 0, 0});
  // Far enough to go, but the body is still awake, so it is left alone until it sleeps.
  EXPECT_FALSE(body.IsKinematic());
  body.Sleep();
  LookFrom({200, 0, 0});
  EXPECT_TRUE(body.IsKinematic() && !body.DetectsCollisions());
  teleported(node.Position());
  EXPECT_TRUE(!body.IsKinematic() && body.DetectsCollisions() && body.IsSleeping());
}

TEST_F(CullingTest, NightLampsFadeByDayAndNeverDipWhenTheyReturn) {
  settings.activeDayPeriods = {DayPeriod::Night};
  Node& node =
      Watch(CullerType::Lights, [](Node& made) { made.AddComponent<engine::GlowSprite>().color.a = 0.8f; });
  auto& glow = node.Require<engine::GlowSprite>();
  periodChanged(DayPeriod::Day);
  running.Seconds(0.26);
  float dimmed = glow.color.a;
  // Partway through the fade about half of the 0.8 is left.
  EXPECT_NEAR(dimmed, 0.4f, 0.05f);
  periodChanged(DayPeriod::Night);
  // The change to night only lifts the lock; the evaluation after a teleport is what brings the
  // lamp back.
  teleported({});
  running.Seconds(0.1);
  // It holds at the level it had reached before it rises, neither dropping to nothing nor jumping
  // to full.
  EXPECT_EQ(glow.color.a, dimmed);
  running.Seconds(0.5);
  // Back to the lamp's own 0.8, not to 1.
  EXPECT_FLOAT_EQ(glow.color.a, 0.8f);
  periodChanged(DayPeriod::Day);
  running.Seconds(2);
  EXPECT_FALSE(glow.IsEnabled());
}

TEST_F(CullingTest, ManyGoOverSeveralFramesAndEachIsLookedAtAgain) {
  std::vector<Node*> nodes;
  for (int i = 0; i < 400; ++i) nodes.push_back(&Watch(CullerType::Activation));
  nodes.back()->Destroy();
  nodes.pop_back();
  auto culled = [&] { return std::ranges::count_if(nodes, [](Node* node) { return !node->IsActive(); }); };
  camera = {500, 0, 0};
  ASSERT_TRUE(running.RunUntil([&] { return culled() > 0; }));
  // One frame takes at most 64 of the 399 that are left, and the next frame another 64.
  EXPECT_EQ(culled(), 64);
  running.Frames(1);
  EXPECT_EQ(culled(), 128);
  camera = {};
  running.Frames(3);
  // The camera is near again, yet the count stands still for these frames; a later round brings
  // them all back.
  EXPECT_EQ(culled(), 128);
  LookFrom({});
  EXPECT_EQ(culled(), 0);

  // The target of the destroyed one is used again, and has forgotten it.
  Node& late = Watch(CullerType::Activation);
  camera = {500, 0, 0};
  running.Seconds(1);
  EXPECT_FALSE(late.IsActive());
}

TEST(MeshCombinerTest, OneMeshForEachMaterialCoversExactlyItsParts) {
  engine::test::TestEngine running;
  engine::Material soot;
  Node& target = Node::Create("Room");
  // Turned, moved and scaled, so that a mistake in any part of the target's pose would show in the
  // bounds.
  target.SetPose({30, 2, -10}, engine::Quat::Yaw(90));
  target.SetLocalScale({2, 2, 2});
  engine::Bounds plain;
  for (int i = 0; i < 3; ++i) {
    Node& part = Node::Create("Part", &target);
    part.SetLocalPosition({float(i) * 5, 0, 1});
    part.AddComponent<MeshHolder>(Cube());
    auto& renderer = part.AddComponent<engine::MeshRenderer>(engine::Model::Make(*Cube()));
    // The first two share the default material and give the bounds to compare with; the third gets
    // its own material and so its own mesh.
    i < 2 ? plain.Add(engine::WorldBounds(renderer)) : void(renderer.material = &soot);
  }
  // It has triangles but no renderer, so it must add nothing to the result.
  Node::Create("Unseen", &target).AddComponent<MeshHolder>(Cube());
  target.AddComponent<MeshCombiner>().targets = {target};
  running.Frames(1);

  auto shown = scene::GameObjects::GetSceneObjects<engine::MeshRenderer>();
  // The renderers of the parts are switched off by the merge, which leaves just the merged ones.
  std::erase_if(shown, [](auto* renderer) { return !renderer->IsEnabled(); });
  ASSERT_EQ(shown.size(), 2u);
  EXPECT_EQ(shown[1]->material, &soot);
  EXPECT_LT(Vec3::Distance(engine::WorldBounds(*shown[0]).min, plain.min), 0.01f);
  EXPECT_LT(Vec3::Distance(engine::WorldBounds(*shown[0]).max, plain.max), 0.01f);
}

}  // namespace
}  // namespace world
