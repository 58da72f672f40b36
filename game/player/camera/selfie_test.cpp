/*
 * Plays one selfie from start to end in a running scene: the walk with the phone held out, a wall
 * behind the phone, zoom, toggle, and the return to normal walking with a working gun. The steps
 * build on one another, so their order matters.
 */
#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "engine/render/cameras/camera.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/weapons/range_fixture.h"

namespace player {
namespace {

using weapons::test::Range;

TEST(SelfieTest, ThePhoneLooksAtHimTurnsRoundAndZooms) {
  Range range("pistol");
  scene::GamePlayHandler& game = Range::Scene();
  PlayerHandler& player = *game.PlayerHandler;
  // The stick's forward leads into the picture, whichever way that is.
  auto expectView = [&](float way) {
    range.game.Seconds(1);
    EXPECT_NEAR(player.GetDirection().z, way, 0.1f);
    float before = range.shooter->Feet().z;
    range.shooter->Push({0, 1});
    range.game.Seconds(0.5);
    range.shooter->LetGo();
    // Multiplying by the direction lets one check serve both ways: a walk from z 0 to -2 with way
    // -1 gives 2, which passes.
    EXPECT_GT((range.shooter->Feet().z - before) * way, 0.5f);
  };
  game.PlayerMachine->SelfieWalking();
  expectView(-1);
  engine::Node& wall = engine::Node::Create("Wall");
  wall.SetPosition(range.shooter->Feet() + engine::Vec3(0, 1.5f, 0.95f));
  wall.AddComponent<engine::BoxCollider>(engine::Vec3(4, 3, 1));
  range.game.Seconds(1);
  // The wall stood 0.95 ahead of his feet, so the phone has to come nearer than 0.95 - 0.6 = 0.35
  // to him.
  EXPECT_LT(player.GetCurrentCamera()->GetNode().Position().z, wall.Position().z - 0.6f);
  wall.Destroy();
  game.EventMachine->FireSelfieCameraZoom(1);
  range.game.Seconds(1);
  EXPECT_LT(engine::Camera::Main()->near, 0.1f) << "his face is cut away";
  game.EventMachine->FireSelfieCameraToggle();
  expectView(1);
  // Full zoom is 105 - 80 = 25 degrees, and the toggle must not undo it.
  EXPECT_NEAR(player.GetCurrentCamera()->fieldOfView, 25, 0.1f);
  game.EventMachine->FireSelfieCameraToggle();
  game.PlayerMachine->NormalWalking();
  expectView(1);
  int rounds = range.shooter->Rounds();
  range.shooter->Fire();
  EXPECT_EQ(range.shooter->Rounds(), rounds - 1);
}

}  // namespace
}  // namespace player
