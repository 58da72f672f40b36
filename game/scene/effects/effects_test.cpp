/*
 * Runs the effects against the real settings in a test engine. The fixture builds a handler below
 * a node of its own, starts it as the game would, and counts players below that node to see what
 * is going on. The tests cover the life of pooled players, fixed and growing pools, intensity,
 * water thrown up by blasts, and the socket that borrows particles.
 */
#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/scenery/sea.h"
#include "engine/scene/scene.h"
#include "engine/testing/test_engine.h"
#include "game/core/catalogues/catalogues.h"
#include "game/scene/effects/effects_handler.h"
#include "game/scene/effects/effects_manager_data.h"
#include "game/scene/effects/pooled_effect_socket.h"

namespace scene {
namespace {

using core::EffectName;
using engine::FeedbackPlayer;
using engine::Node;

struct EffectsTest : testing::Test {
  EffectsTest() {
    effects.Init();
    effects.AddListeners();
  }
  int Playing() const {
    return int(std::ranges::count_if(root.GetBelow<FeedbackPlayer>(), &FeedbackPlayer::IsPlaying));
  }

  // The engine has to be declared first: the settings, the root node and the handler below are all
  // made with its help, in this order, and go before it.
  engine::test::TestEngine running;
  EffectsManagerData& data = *engine::TheContent().Find<EffectsManagerData>("settings/effects");
  Node& root = Node::Create("Effects");
  EffectsHandler effects{root, data};
};

TEST_F(EffectsTest, EveryEffectPlaysEndsAndIsTrimmed) {
  int names = 0;
  for (auto& [value, name] : NamesOf(EffectName()).All()) {
    // The rotation of all zeros is what a sender leaves who names no direction; it has to play all
    // the same.
    data.effectEvent->OnRaised({EffectName(value), {1, 2, 3}, {0, 0, 0, 0}});
    // None plays nothing, so the expected number doesn't rise for it.
    names += EffectName(value) != EffectName::None;
    ASSERT_EQ(Playing(), names) << name;
  }
  effects.ObserveIdle(0);
  EXPECT_EQ(effects.TrimUnused(1000), 0) << "all are busy";
  running.Seconds(5);
  EXPECT_EQ(Playing(), 0);
  effects.ObserveIdle(100);
  // The second look must not renew the stamp of the first. That is why a limit of 99 removes
  // nothing and 100 removes all.
  effects.ObserveIdle(200);
  EXPECT_EQ(effects.TrimUnused(99), 0);
  EXPECT_EQ(effects.TrimUnused(100), names);
}

TEST_F(EffectsTest, AFixedNumberTakesTurnsAndTheOthersGrow) {
  for (int i = 0; i < 5; ++i) effects.PlayEffect(EffectName::GoofyHit, {float(i), 0, 0});
  ASSERT_EQ(root.ChildCount(), 3);
  // Five plays share three places: x of 0, 1 and 2 fill them, then 3 and 4 restart the first two.
  // So the second child stands at 4, and the next turn is that of the third, which is destroyed
  // below.
  EXPECT_EQ(root.Child(1).Position().x, 4);
  root.Child(2).Destroy();
  running.Frames(1);
  effects.PlayEffect(EffectName::GoofyHit, {});
  EXPECT_EQ(Playing(), 3) << "what somebody destroyed is replaced";

  for (int i = 0; i < 2; ++i) effects.PlayEffect(EffectName::Pop, {});
  // Both pops are busy at once, so two players join the three from before. After two seconds they
  // are idle, and the next pop needs no new one.
  EXPECT_EQ(root.ChildCount(), 5);
  running.Seconds(2);
  effects.PlayEffect(EffectName::Pop, {});
  EXPECT_EQ(root.ChildCount(), 5);
}

TEST_F(EffectsTest, ATouchThrowsFewerSparksThanACrash) {
  auto sparksAt = [&](float intensity) {
    effects.PlayEffect(EffectName::VehicleSparks, {}, {}, intensity);
    int sparks = 0;
    for (auto* system : root.GetBelow<engine::ParticleSystem>()) sparks += system->Count();
    // Long enough for the sparks to die, so that the second count doesn't include those of the
    // first.
    running.Seconds(5);
    return sparks;
  };
  const int many = sparksAt(1), few = sparksAt(0.1f);
  EXPECT_GT(few, 0);
  EXPECT_LT(few, many / 5);
}

TEST_F(EffectsTest, ABlastThrowsUpTheWaterThatLiesOpenAndNear) {
  Node::Create("Sea").AddComponent<engine::Sea>();
  Node& pier = Node::Create("Pier");
  pier.SetPosition({100, 1, 0});
  pier.AddComponent<engine::BoxCollider>(engine::Vec3(20, 0.5f, 20));
  running.Frames(2);
  struct Case {
    engine::Vec3 blast;
    bool isWet;
  };
  // Just above and just below the surface is wet; 15 m up is too far, and at x = 100 the pier lies
  // between the blast and the water.
  for (const Case& c :
       {Case{{0, 1, 0}, true}, {{0, -3, 0}, true}, {{0, 15, 0}, false}, {{100, 2, 0}, false}}) {
    effects.PlayEffect(EffectName::RocketExplosion, c.blast);
    int fromTheSurface = 0;
    for (auto* system : root.GetBelow<engine::ParticleSystem>())
      fromTheSurface += system->GetNode().Position().y == 0 ? system->Count() : 0;
    EXPECT_EQ(fromTheSurface > 20, c.isWet) << c.blast.y << " m above the sea";
    running.Seconds(6);
  }
}

TEST_F(EffectsTest, ASocketKeepsItsParticlesUntilTheyHaveDied) {
  auto* smoke = engine::TheContent().Find<engine::Template>("particles/vehicle_smoke");
  auto& socket = Node::Create("Bonnet").AddComponent<PooledEffectSocket>(smoke);
  socket.Play();
  Node& pool = *engine::TheScenes().Kept().Find("PooledEffects");
  socket.GetNode().SetPosition({5, 0, 0});
  running.Seconds(0.5);
  EXPECT_EQ(pool.Child(0).Position().x, 5);
  socket.Stop();
  running.Seconds(0.2);
  // Played again while the old particles still die, the socket keeps the effect it has, so the
  // pool still holds one child.
  socket.Play();
  running.Seconds(3);
  EXPECT_EQ(pool.ChildCount(), 1);
  EXPECT_TRUE(pool.Child(0).Require<engine::ParticleSystem>().IsEmitting());
  socket.Stop();
  running.Seconds(0.2);
  EXPECT_TRUE(pool.Child(0).IsActive());
  running.Seconds(2);
  EXPECT_FALSE(pool.Child(0).IsActive());
}

}  // namespace
}  // namespace scene
