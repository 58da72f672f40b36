// Through the real city by touches alone: a marked tour past all that a first walk meets, and wanderers who go where
// they like. `tools/tours walk` sends out many more of those.

#include <gtest/gtest.h>

#include "game/player/movement/player_controller.h"
#include "game/player/movement/player_state.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/testing/street_watch.h"
#include "game/testing/tour.h"
#include "game/testing/walker.h"
#include "game/world/city/city.h"

namespace player {
namespace {

using engine::Vec2;
using engine::Vec3;
using game::test::Walker;

struct TourEnd {
  Vec3 place;
  engine::Quat view;
  int health;
  bool operator==(const TourEnd&) const = default;
};

TourEnd WalkTheTour() {
  engine::test::GameRun game;
  game::test::KeepStreetsEmpty();
  Walker walker(game);
  auto height = [&] { return walker.Feet().y; };
  auto health = [&] { return walker.Player().GetHealth(); };
  auto place = [&](const char* name) {
    Vec3 p = walker.City().Find(name).position;
    return Vec2(p.x, p.z);
  };
  auto go = [&](Vec2 to) {
    EXPECT_TRUE(walker.WalkTo(to)) << "He is stuck at " << walker.Feet().x << ' ' << height() << ' '
                                   << walker.Feet().z << " on his way to " << to.x << ' ' << to.y;
  };
  const float pavement = height();

  walker.Jump();
  game.Seconds(0.2);
  EXPECT_GT(height(), pavement + 0.5f);
  game.Seconds(1);
  EXPECT_NEAR(height(), pavement, 0.001f);

  // Down the kerb, across the street, up the other one; through the park to the stairs.
  go(place("tour_kerb"));
  EXPECT_NEAR(height(), pavement - 0.15f, 0.01f);
  go({-50, -11});
  EXPECT_NEAR(height(), pavement, 0.01f);
  for (Vec2 at : {Vec2(-50, -96), Vec2(-23.8f, -108), Vec2(-23.8f, -128), Vec2(-35, -128)}) go(at);
  EXPECT_NEAR(height(), pavement + 7, 0.05f);

  // Over the edge of the roof. It hurts.
  EXPECT_FALSE(walker.WalkTo({-35, -90}, 4));
  EXPECT_NEAR(height(), pavement, 0.2f);
  EXPECT_EQ(health(), 75);

  // The lift takes him up again.
  go({-46.35f, -116});
  go({-46.35f, -121.8f});
  game.WaitFor("the roof", [&] { return height() > pavement + 6.9f; }, 12);
  go({-40, -122});
  EXPECT_NEAR(height(), pavement + 7, 0.05f);

  // Down the stairs and to the playground, where nobody gets up the rock's steep shoulder.
  for (Vec2 at : {Vec2(-28, -128), Vec2(-23.8f, -128), Vec2(-23.8f, -108), Vec2(0, -96), Vec2(0, -82),
                  Vec2(62.5f, -82), Vec2(62.5f, -62), place("tour_steep")}) {
    go(at);
  }
  EXPECT_FALSE(walker.WalkTo({65.2f, -71}, 3));
  EXPECT_LT(height(), pavement + 0.5f);
  // There are grips beside it.
  for (Vec2 at : {Vec2(70, -62), Vec2(70, -69.5f)}) go(at);
  EXPECT_NEAR(height(), pavement + 4, 0.2f);

  // Down behind it, and through the passage that is too low to stand in.
  for (Vec2 at : {Vec2(70, -80), Vec2(62.5f, -82), Vec2(62.5f, -62)}) go(at);
  go(place("tour_low_passage"));
  walker.Crouch();
  go({54, -72});
  walker.Crouch();  // there is no room to stand up
  game.Seconds(0.5);
  EXPECT_TRUE(walker.IsCrouching());
  go({54, -79});
  walker.Crouch();
  game.Seconds(0.5);
  EXPECT_FALSE(walker.IsCrouching());

  // Along the street and the promenade, and over the beach and into the water.
  for (Vec2 at : {Vec2(54, -82), Vec2(0, -82), Vec2(0, -89.3f), Vec2(-115, -89.3f), Vec2(-115, 50),
                  place("tour_beach")})
    go(at);
  EXPECT_LT(height(), pavement - 0.3f);
  go({-200, 50});
  EXPECT_TRUE(walker.Player().IsSurfaceSwimming());
  EXPECT_EQ(health(), 75);
  return {walker.Player().GetMovingTransform()->Position(), walker.Player().GetCameraTransform()->Rotation(),
          health()};
}

TEST(TourTest, EndsAtTheSameDigitsEachTime) {
  TourEnd first = WalkTheTour();
  EXPECT_EQ(first, WalkTheTour());
}

// Four that can run side by side, of five tours each.
class WanderersTest : public testing::TestWithParam<int> {};

TEST_P(WanderersTest, AlwaysFindAWayOn) {
  engine::test::GameRun game;
  Walker walker(game);
  scene::GamePlayHandler::Instance->Machine->SetPoliceEnabled(false);  // they stray into the police yard too
  for (int i = 1; i <= 5; ++i) {
    int seed = GetParam() * 5 + i;
    game::test::TourReport tour = game::test::Wander(walker, uint64_t(seed));
    EXPECT_EQ(tour.problem, "") << "on tour " << seed << " at " << tour.at.x << ' ' << tour.at.y << ' '
                                << tour.at.z;
    EXPECT_GT(tour.distance, 60) << "on tour " << seed;
  }
}
INSTANTIATE_TEST_SUITE_P(Seeds, WanderersTest, testing::Range(0, 4));

}  // namespace
}  // namespace player
