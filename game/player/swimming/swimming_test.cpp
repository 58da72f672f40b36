// The sea at Sunset Beach, by touches.

#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "game/core/base/tags_layers.h"
#include "game/player/camera/camera_look.h"
#include "game/player/hud/ui_manager.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/scene/water/water_level.h"
#include "game/testing/walker.h"
#include "game/weapons/kit/item_manager.h"

namespace player {
namespace {

using scene::WaterLevel;

struct SwimmingTest : testing::Test {
  // Swipes until he looks so many degrees down.
  void LookDown(float degrees) {
    engine::test::Finger finger(game.engine, 7);
    auto missing = [&] { return degrees + std::asin(player.GetDirection().y) * engine::kRadToDeg; };
    finger.Press(engine::Vec2(900, 400));
    for (int i = 0; i < 100 && std::fabs(missing()) > 2; ++i)
      finger.Slide({0, engine::Clamp(-missing(), -10.0f, 10.0f)}, 0.02);
    finger.Release();
  }

  engine::test::GameRun game;
  game::test::Walker walker{game};
  PlayerHandler& player = walker.Player();
};

TEST_F(SwimmingTest, HeDivesUntilItHurtsAndWadesAshore) {
  walker.PutAt({-260, 15, 20}, 90);
  game.WaitFor(
      "the water", [&] { return player.IsSwimming(); }, 3);
  game.Seconds(4);
  EXPECT_EQ(player.GetHealth(), 100) << "water breaks a fall";
  EXPECT_TRUE(player.IsSurfaceSwimming());
  EXPECT_FALSE(scene::GamePlayHandler::Instance->UIManager->crosshair->IsActive()) << "he needs his hands";
  EXPECT_NEAR(walker.Feet().y + 0.9f * 1.35f, WaterLevel::SurfaceHeight() + 0.15f, 0.08f);

  const weapons::ItemManager& items = *scene::GameObjects::GetSceneObject<weapons::ItemManager>();
  EXPECT_TRUE(items.IsHidden());

  LookDown(75);
  walker.Push({0, 1});
  game.Seconds(5.5);
  EXPECT_EQ(engine::TheRenderer().environment.underwaterFade, 1);
  EXPECT_EQ(player.GetHealth(), 100) << "his air lasts, and the bottom of the sea is no fall";
  game.WaitFor(
      "the lack of air", [&] { return player.GetHealth() < 100; }, 3);
  EXPECT_EQ(player.GetHealth(), 90);
  LookDown(-60);
  game.WaitFor(
      "the surface", [&] { return player.IsSurfaceSwimming(); }, 3);
  LookDown(0);
  int health = player.GetHealth();

  EXPECT_TRUE(walker.WalkTo({-140, 20}, 40, 1));
  EXPECT_FALSE(player.IsSwimming());
  EXPECT_FALSE(items.IsHidden());
  EXPECT_EQ(engine::TheRenderer().environment.underwaterFade, 0);
  EXPECT_EQ(player.GetHealth(), health);
}

TEST_F(SwimmingTest, HeClimbsALowQuayButNoHighOne) {
  for (auto [above, climbs] : {std::pair{0.3f, true}, {1.2f, true}, {1.6f, false}}) {
    engine::Node& quay = engine::Node::Create("Quay");
    quay.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerGround);
    quay.SetPosition({-280, WaterLevel::SurfaceHeight() + above - 5, 20});
    quay.AddComponent<engine::BoxCollider>(engine::Vec3(20, 10, 20));
    walker.PutAt({-265, -2, 20}, 270);
    game.Seconds(2);
    EXPECT_EQ(walker.WalkTo({-275, 20}, 4, 1), climbs) << above;
    EXPECT_EQ(player.IsSwimming(), !climbs) << above;
    quay.Destroy();
  }
}

}  // namespace
}  // namespace player
