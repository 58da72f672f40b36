// The markers that lead the player, over the picture of the running game.

#include "engine/render/cameras/camera.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/map/guides/navigation_compass.h"
#include "game/map/map_fixture.h"
#include "game/player/player_handler.h"
#include "game/state/modes/game_machine.h"

namespace map {
namespace {

using engine::Vec3;
using scene::GameObjects;

// Each test starts with one target and its marker, stopped 0 m before it and with hiding at close
// range off. The members are built in the order in which they stand, so the target must come
// before the marker that is made for it.
struct GuidesTest : MapTest {
  static CompassPosition& Mark(engine::Node& place) {
    // CreatePosition gives null for a node that is tracked already, so each call needs a node of
    // its own.
    return *GameObjects::GetSceneObject<NavigationCompass>()->CreatePosition(&place, false, 0);
  }
  engine::Node& target = engine::Node::Create("Target");
  CompassPosition& marker = Mark(target);
};

TEST_F(GuidesTest, NoMarkerSlidesUnderTheDisplay) {
  const engine::Node& eye = walker.Player().GetCurrentCamera()->GetNode();
  engine::Rect status = game.WaitForElement("Display/Status").Require<engine::Box>().ScreenRect();
  for (float left : {36.0f, 60.0f}) {  // in the picture, and beyond its edge
    // 36 m to the left at 40 m ahead is about 42° off the view's axis, and 60 m is about 56°.
    target.SetPosition(eye.Position() + eye.Forward() * 40 - eye.Right() * left + Vec3::Up() * 14);
    // Markers glide, so the test waits for them to come to rest: at a share of 0.05 in 1/60 s, two
    // seconds leave about 0.2% of the gap.
    game.Seconds(2);
    EXPECT_GT(marker.icon->ScreenRect().Center().x, status.Right()) << left;
    EXPECT_TRUE(marker.pointer->IsActiveSelf()) << left;
  }
  // Nor under money or stars, for whoever looks up.
  const engine::Rect balances = game.WaitForElement("Balances").Require<engine::Box>().ScreenRect();
  scene::GamePlayHandler::Instance->Machine->Wanted();
  game.Seconds(0.5);
  const engine::Rect stars = game.WaitForElement("Stars").Require<engine::Box>().ScreenRect();
  for (engine::Rect part : {balances, stars}) {
    const engine::Ray ray = walker.Player().GetCurrentCamera()->ScreenRay(part.Center());
    // The ray alone would put the target right behind the part. The 15 m along the eye's own up
    // lift it higher on the screen, so the marker has to come back past the part.
    target.SetPosition(ray.origin + ray.direction * 40 + eye.Up() * 15);
    game.Seconds(2);
    const engine::Rect icon = marker.icon->ScreenRect();
    // It may dodge to the left or downwards. Either will do if the icon's middle is over 20 pixels
    // clear of the part.
    EXPECT_TRUE(icon.Center().x < part.x - 20 || icon.Center().y < part.y - 20) << part.x;
    EXPECT_TRUE(marker.pointer->IsActiveSelf()) << part.x;
  }
  scene::GamePlayHandler::Instance->Machine->Vanish(false);
  // Nor is one cut off in a corner.
  for (float yaw : {60, 100, 140}) {
    // Steps that grow by a fifth give 19 depths from 5 m to about 133 m. At 100 m away that is
    // from 3° to 53° below the eye.
    for (float below = 5; below <= 150; below *= 1.2f) {
      target.SetPosition(eye.Position() + engine::Quat::Yaw(yaw) * eye.Forward() * 100 - Vec3::Up() * below);
      game.Seconds(1);
      // The distance hangs under the icon, so it is the first to cross the lower edge, where y is
      // 0.
      EXPECT_GE(marker.distanceTitle->GetNode().Require<engine::Box>().ScreenRect().y, 0)
          << yaw << ", " << below;
    }
  }
  // Nor does one lie under a notch.
  engine::TheUi().SetInsets(110, 60);
  // Read after the insets are set, since they decide what this area is.
  const engine::Rect safe = engine::TheUi().SafeArea();
  for (float yaw : {-90, 90}) {
    target.SetPosition(eye.Position() + engine::Quat::Yaw(yaw) * eye.Forward() * 100);
    game.Seconds(2);
    const engine::Rect icon = marker.icon->ScreenRect();
    EXPECT_GE(icon.x, safe.x - 1) << yaw;
    EXPECT_LE(icon.Right(), safe.Right() + 1) << yaw;
  }
}

TEST_F(GuidesTest, MarkersAtAnEdgeDontLieOnEachOther) {
  const engine::Node& eye = walker.Player().GetCurrentCamera()->GetNode();
  // All three targets lie on one line to the eye's left, at 60, 140 and 205 m. They share a
  // direction, so without making room for each other their markers would want the same spot.
  target.SetPosition(eye.Position() - eye.Right() * 60);
  std::vector<CompassPosition*> markers{&marker};
  for (float distance : {140.0f, 205.0f}) {
    engine::Node& place = engine::Node::Create("Target");
    place.SetPosition(eye.Position() - eye.Right() * distance);
    markers.push_back(&Mark(place));
  }
  game.Seconds(3);
  for (size_t i = 0; i < markers.size(); ++i) {
    for (size_t j = 0; j < i; ++j) {
      const engine::Rect a = markers[i]->icon->ScreenRect(), b = markers[j]->icon->ScreenRect();
      const engine::Vec2 apart = a.Center() - b.Center();
      // The larger of the two gaps counts, so markers may stand in a row or in a column. On a
      // screen 1000 pixels high they must be more than 90 apart.
      EXPECT_GT(std::max(std::fabs(apart.x), std::fabs(apart.y)), 0.09f * engine::TheUi().ScreenSize().y);
    }
  }
}

TEST_F(GuidesTest, AMarkerThatGoesRoundACornerStaysInThePicture) {
  const engine::Node& eye = walker.Player().GetCurrentCamera()->GetNode();
  target.SetPosition(eye.Position() - eye.Right() * 100 - Vec3::Up() * 5);
  game.Seconds(3);
  // The target jumps from the side to a place behind him, which sends the marker on a long way
  // round.
  target.SetPosition(eye.Position() - eye.Right() * 60 - eye.Forward() * 100);
  // Looks every 0.05 s for 1.5 s, because the way there is tested and not just where the marker
  // comes to rest.
  for (int i = 0; i < 30; ++i) {
    game.Seconds(0.05);
    EXPECT_GE(marker.distanceTitle->GetNode().Require<engine::Box>().ScreenRect().y, 0) << i;
    EXPECT_GE(marker.icon->ScreenRect().y, -8) << i << ": its pointer is cut off";
  }
  for (auto kind : {engine::InputEvent::Kind::KeyDown, engine::InputEvent::Kind::KeyUp})
    engine::TheInput().Feed({.kind = kind, .key = engine::Key::PadRight});  // no thumb's stick keeps it away
  // Now the target creeps from nearly behind him towards his side, half a degree at a time, so
  // that a narrow range of bad angles isn't stepped over.
  for (float yaw = -160; yaw < -100; yaw += 0.5f) {
    target.SetPosition(eye.Position() + engine::Quat::Yaw(yaw) * eye.Forward() * 100 - Vec3::Up() * 2);
    game.Seconds(0.3);
    EXPECT_GT(marker.icon->ScreenRect().Center().x, 0.04f * engine::TheUi().ScreenSize().y) << yaw;
  }
}

TEST_F(GuidesTest, OnlyButtonsThatAreSeenKeepAMarkerFromItsTarget) {
  const engine::Vec2 button = game.WaitForElement("Fire").Require<engine::Box>().ScreenRect().Center();
  const engine::Ray ray = walker.Player().GetCurrentCamera()->ScreenRay(button);
  // On the ray through the button's middle, so a marker over its target would lie exactly on the
  // button.
  target.SetPosition(ray.origin + ray.direction * 40);
  game.Seconds(2);
  EXPECT_TRUE(marker.pointer->IsActiveSelf()) << "a thumb's button lies there";
  // One key of a pad, pressed and let go, takes the thumb's buttons off the screen. Nothing else
  // changes, so the marker's move below is due to that alone.
  for (auto kind : {engine::InputEvent::Kind::KeyDown, engine::InputEvent::Kind::KeyUp})
    engine::TheInput().Feed({.kind = kind, .key = engine::Key::PadRight});
  game.Seconds(2);
  EXPECT_FALSE(marker.pointer->IsActiveSelf());
  EXPECT_NEAR(marker.icon->ScreenRect().Center().x, button.x, 2);
}

TEST_F(GuidesTest, AMarkerStaysOverItsTargetWhileTheViewTurns) {
  engine::Camera& camera = *walker.Player().GetCurrentCamera();
  target.SetPosition(camera.GetNode().Position() + camera.GetNode().Forward() * 40);
  game.Seconds(1);
  const float yaw = walker.Yaw();
  // Checked after each frame, with no time to settle: a marker that glided after its target would
  // trail behind while the view turns.
  for (int frame = 0; frame < 12; ++frame) {
    walker.LookAlong(yaw + 20);
    walker.Frame();
    EXPECT_NEAR(marker.icon->ScreenRect().Center().x, camera.ToScreen(target.Position()).x, 2) << frame;
  }
  // Proves that the view did turn. With a still camera the checks above would pass without testing
  // anything.
  EXPECT_GT(std::fabs(walker.Yaw() - yaw), 5);
}

}  // namespace
}  // namespace map
