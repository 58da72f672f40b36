/*
 * Plays the finder in a running scene, with coins that fly to the player and hints that compete to
 * be shown, and waits between the steps for a detection pass to happen.
 */
#include <gtest/gtest.h>

#include "game/player/finder/detector_views.h"
#include "game/scene/payments/coins_handler.h"
#include "game/weapons/range_fixture.h"
#include "game/world/interactables/pickup_item.h"

namespace player {
namespace {

using engine::Node;
using engine::Vec3;
using weapons::test::Range;

TEST(PlayerFinderTest, CoinsNearHimFlyIntoHisHandsAfterAMoment) {
  Range range;
  Vec3 feet = Range::Scene().PlayerHandler->GetGroundPosition();
  auto drop = [&](float distance) -> Node& {
    Node& coin = Range::Scene().CoinsHandler->SpawnCoin(5).GetNode();
    coin.SetPosition(feet + Vec3(2, 0.2f, distance));
    return coin;
  };
  Node& far = drop(12);
  for (int round = 0; round < 2; ++round) {  // the second comes from the pool
    Node& near = drop(4);
    // 1.7 s is just short of PickingDelayMin, 1.8; by 2.9 s even the longest delay, 2.2, is over,
    // and about 4.5 m at 20 m/s takes under a quarter of a second.
    range.game.Seconds(1.7);
    EXPECT_TRUE(near.IsActive());
    range.game.Seconds(1.2);
    EXPECT_FALSE(near.IsActive());
  }
  EXPECT_TRUE(far.IsActive());
}

TEST(PlayerFinderTest, ShowsTheBestPlacedHintOnly) {
  Range range;
  Vec3 feet = Range::Scene().PlayerHandler->GetGroundPosition();
  Hint& first = Node::Create("First").AddComponent<Hint>();
  Hint& second = Node::Create("Second").AddComponent<Hint>();
  // Order matters, since the selected hint carries over: a tie goes to the first, 8 m against 10
  // isn't enough to switch, 8 against 14 is, and a hint behind him loses to one ahead.
  struct {
    float first, second;  // metres ahead
    const Hint* shown;
  } cases[] = {{30, 40, nullptr}, {10, 10, &first}, {10, 8, &first}, {14, 8, &second}, {14, -2, &first}};
  for (auto& c : cases) {
    first.GetNode().SetPosition(feet + Vec3(0, 0, c.first));
    second.GetNode().SetPosition(feet + Vec3(0, 0, c.second));
    range.game.Seconds(0.4);
    for (const Hint* hint : {&first, &second})
      EXPECT_EQ(hint->GetNode().IsActive(), hint == c.shown) << c.first << " " << c.second;
  }
  // Takes effect at once, without waiting for a pass.
  first.SetCanShow(false);
  EXPECT_FALSE(first.GetNode().IsActive());
  range.game.Seconds(0.4);
  EXPECT_TRUE(second.GetNode().IsActive());
  second.GetNode().Destroy();
  first.SetCanShow(true);
  range.game.Seconds(0.4);
  EXPECT_TRUE(first.GetNode().IsActive());
}

}  // namespace
}  // namespace player
