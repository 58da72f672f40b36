// Through the real city by touches alone: what a first walk meets, from the kerb to the lift.

#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "engine/testing/game_run.h"
#include "engine/ui/ui.h"
#include "game/core/provider_container.h"
#include "game/core/scene_provider.h"
#include "game/player/player_controller.h"
#include "game/player/player_handler.h"
#include "game/player/player_health.h"
#include "game/player/player_state.h"
#include "game/scene/game_play_handler.h"

namespace player {
namespace {

using engine::Vec2;
using engine::Vec3;

// Two thumbs: the left one holds the joystick, the right one turns the view towards where he wants to go.
class Thumbs {
 public:
  Thumbs() {
    game.WaitFor("the street", [] {
      auto* container = core::ProviderContainer::Instance;
      if (!container || container->SceneProvider->IsLoading()) return false;
      if (engine::TheScenes().Active().Name() == "MainMenu") container->SceneProvider->LoadGameplay();
      return scene::GamePlayHandler::Instance && scene::GamePlayHandler::Instance->IsGamePlayReady();
    });
    _free = engine::TheUi().ScreenSize() * Vec2(0.7f, 0.65f);
  }

  PlayerHandler& Player() const { return *scene::GamePlayHandler::Instance->PlayerHandler; }
  PlayerState& State() const { return *Player().GetPlayerController()->playerState; }
  Vec3 Place() const { return Player().GetMovingTransform()->Position(); }
  int Health() const { return Player().GetHealth(); }

  // x and z on the map. Fails where something keeps him from getting there.
  void GoTo(Vec2 to) { Go(to, [&] { return (to - Flat()).Length() < 0.4f; }); }
  void GoTowards(Vec2 to, const std::function<bool()>& until) { Go(to, until); }
  void LookAt(Vec2 to) {
    _look.Press(_at = _free);
    for (int i = 0; i < 100 && std::fabs(Turn(to)) > 0.5f; ++i) {
    }
    _look.Release();
  }

  engine::test::GameRun game;

 private:
  Vec2 Flat() const { return {Place().x, Place().z}; }

  void Go(Vec2 to, const std::function<bool()>& until) {
    LookAt(to);
    game.finger.Press("Move");
    game.finger.Slide({0, 150}, 0.02);
    _look.Press(_at = _free);
    Vec2 before = Flat();
    for (int frame = 1; !until(); ++frame) {
      Turn(to);
      if (frame % 100) continue;
      if ((Flat() - before).Length() < 0.5f) {
        ADD_FAILURE() << "He is stuck at " << Place().x << ' ' << Place().y << ' ' << Place().z << " on his way to "
                      << to.x << ' ' << to.y;
        break;
      }
      before = Flat();
    }
    _look.Release();
    game.finger.Release();
  }

  // One frame; returns how far he still had to turn.
  float Turn(Vec2 to) {
    Vec2 way = to - Flat();
    float wanted = std::atan2(way.x, way.y) * engine::kRadToDeg;
    float left = engine::DeltaAngle(Player().GetMovingTransform()->Rotation().Euler().y, wanted);
    Vec2 swipe(engine::Clamp(left * 2, -60.0f, 60.0f), 0);
    if (std::fabs((_at + swipe - _free).x) > 200) {
      _look.Release();
      _look.Press(_at = _free);
    }
    _at = _at + swipe;
    _look.Slide(swipe, 0.02);
    return left;
  }

  engine::test::Finger _look{game.engine, 2};
  Vec2 _free, _at;
};

struct TourEnd {
  Vec3 place;
  engine::Quat view;
  int health;
  bool operator==(const TourEnd&) const = default;
};

TourEnd WalkTheTour() {
  Thumbs thumbs;
  auto& game = thumbs.game;
  float street = thumbs.Place().y;

  game.Tap("Jump");
  game.Seconds(0.2);
  EXPECT_TRUE(thumbs.State().inAir);
  game.Seconds(1);
  EXPECT_TRUE(thumbs.State().idle);
  EXPECT_FLOAT_EQ(thumbs.Place().y, street);

  // Across the street and the park, up the stairs, and over the edge of the roof.
  for (Vec2 at : {Vec2(-50, -96), Vec2(-23.8f, -108), Vec2(-23.8f, -128), Vec2(-35, -128)}) thumbs.GoTo(at);
  EXPECT_NEAR(thumbs.Place().y, street + 7, 0.1f);
  thumbs.GoTowards({-35, -90}, [&] { return thumbs.Place().y < street + 0.1f; });
  EXPECT_EQ(thumbs.Health(), 75);

  // The lift takes him up again.
  thumbs.GoTo({-46.35f, -116});
  thumbs.GoTo({-46.35f, -121.8f});
  game.WaitFor("the roof", [&] { return thumbs.Place().y > street + 6.9f; }, 12);
  EXPECT_EQ(thumbs.Health(), 75);
  thumbs.GoTo({-40, -122});
  EXPECT_NEAR(thumbs.Place().y, street + 7, 0.1f);

  // Down the stairs, and through the passage that is too low to stand in.
  for (Vec2 at : {Vec2(-28, -128), Vec2(-23.8f, -128), Vec2(-23.8f, -108), Vec2(0, -96), Vec2(0, -82), Vec2(54, -82)}) {
    thumbs.GoTo(at);
  }
  thumbs.GoTo({54, -79});
  game.Tap("Crouch");
  thumbs.GoTo({54, -72});
  game.Tap("Crouch");  // there is no room to stand up
  game.Seconds(0.5);
  EXPECT_TRUE(thumbs.State().crouching);
  thumbs.GoTo({54, -64});
  game.Tap("Crouch");
  game.Seconds(0.5);
  EXPECT_FALSE(thumbs.State().crouching);
  EXPECT_EQ(thumbs.Health(), 75);
  const engine::Node& eyes = *thumbs.Player().GetCameraTransform();
  return {thumbs.Place(), eyes.Rotation(), thumbs.Health()};
}

TEST(TourTest, EndsAtTheSameDigitsEachTime) {
  TourEnd first = WalkTheTour();
  EXPECT_EQ(first, WalkTheTour());
}

}  // namespace
}  // namespace player
