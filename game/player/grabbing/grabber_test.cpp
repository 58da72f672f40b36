/*
 * Drives the grabber through the Interact and Throw inputs, starting from a crate that is put in
 * front of the player and aimed at, and checks the body, its ownership and the buttons.
 */
#include "game/player/grabbing/grabber.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/physics/rigid_body.h"
#include "game/player/hud/ui_manager.h"
#include "game/scene/markers/markers.h"
#include "game/weapons/range_fixture.h"

namespace player {
namespace {

using engine::Node;
using engine::RigidBody;
using engine::Vec3;
using weapons::test::Range;

RigidBody& Crate(Range& range, float mass) {
  Node& node = Range::Block({0, 0.3f, 2.3f}, Vec3::One() * 0.6f, core::TagsLayers::LayerDynamics);
  auto& body = node.AddComponent<RigidBody>(mass);
  EXPECT_TRUE(range.shooter->AimAt(node.Position()));
  range.game.Seconds(0.1);
  return body;
}

TEST(GrabberTest, CarriesAndThrows) {
  Range range;
  PlayerHandler& player = *Range::Scene().PlayerHandler;
  // 1 kg is held at the hard minimum of 1.5 m; 20 kg counts as heaviest, with limits of 2 and 2.8
  // m, and 2.3 lies between them.
  struct {
    float mass, heldAt;
  } cases[] = {{1, 1.5f}, {20, 2.3f}};
  for (auto& c : cases) {
    RigidBody& crate = Crate(range, c.mass);
    range.game.Tap("Interact");
    ASSERT_TRUE(range.shooter->AimAt(player.GetPosition() + Vec3(0, 0, 50)));
    range.game.Seconds(2);
    EXPECT_LT(Vec3::Distance(crate.Position(), player.GetPosition() + Vec3(0, 0, c.heldAt)), 0.4f) << c.mass;
    EXPECT_TRUE(player.IsOwner(&crate.GetNode()));
    range.game.Tap("Throw");
    range.game.Seconds(0.1);
    // The throw force grows with the mass, so both crates must leave at the same speed.
    EXPECT_NEAR(crate.Velocity().z, 600 * engine::TheClock().FixedDeltaTime(), 1);
    // 0 is the drag the crate had before it was held; holding it set 2.
    EXPECT_EQ(crate.Drag(), 0);
    EXPECT_FALSE(Range::Scene().UIManager->throwBodyUI->IsActive());
    crate.GetNode().Destroy();
  }
}

TEST(GrabberTest, RefusesWhatIsFixedAndForgetsWhatBreaks) {
  Range range;
  RigidBody& crate = Crate(range, 5);
  Node& button = *Range::Scene().UIManager->interactUI;
  crate.SetKinematic(true);
  range.game.Seconds(0.1);
  EXPECT_FALSE(button.IsActive());
  crate.SetKinematic(false);
  range.game.Seconds(0.1);
  range.game.Tap("Interact");
  ASSERT_TRUE(Range::Scene().PlayerHandler->IsGrab);
  // The test doesn't press Throw: the grabber's own update has to notice the loss.
  crate.GetNode().Destroy();
  range.game.Seconds(0.1);
  EXPECT_FALSE(Range::Scene().PlayerHandler->IsGrab);

  RigidBody& next = Crate(range, 5);
  EXPECT_TRUE(button.IsActive());
  next.GetNode().AddComponent<scene::NotGrabbable>();
  range.game.Seconds(0.1);
  EXPECT_FALSE(button.IsActive());
}

}  // namespace
}  // namespace player
