/*
 * Checks PlayerHandler with empty bindings and a PlayerManagerData made on the spot, so what is
 * tried here is the list of owned things and the answers he gives when there is no body. The test
 * engine's clock is moved on by Seconds(), which is what makes a release grow old.
 */
#include "game/player/player_handler.h"

#include <gtest/gtest.h>

#include "engine/testing/test_engine.h"
#include "game/player/player_manager_data.h"

namespace player {
namespace {

TEST(PlayerHandlerTest, LooseThingsAreHisForAWhile) {
  engine::test::TestEngine engine;
  PlayerManagerData data;
  data.maxTmpOwningItems = 2;
  data.unOwningExpireTime = 3;
  PlayerHandler player({}, data);
  int owned = 0, released = 0;
  player.OnOwnItemEvent.Add([&](const TemporaryOwningInfo&) { ++owned; });
  player.OnUnOwnItemEvent.Add([&](const TemporaryOwningInfo&) { ++released; });
  engine::Node &ball = engine::Node::Create("Ball"), &box = engine::Node::Create("Box");

  // A thing that was never owned is ignored, so no release is reported.
  player.UnOwnItem(ball);
  EXPECT_EQ(released, 0);
  player.OwnItem(ball);
  engine.Seconds(10);
  EXPECT_TRUE(player.IsGrab);
  EXPECT_TRUE(player.IsRelatesToPlayer(&ball));
  player.UnOwnItem(ball);
  EXPECT_FALSE(player.IsGrab);
  // After 2.9 s the limit of 3 still holds; 0.2 s more make 3.1, and the ball is no longer his.
  engine.Seconds(2.9);
  EXPECT_TRUE(player.IsOwner(&ball));
  engine.Seconds(0.2);
  EXPECT_FALSE(player.IsOwner(&ball));
  player.OwnItem(ball);  // again: it takes no second place
  player.OwnItem(box);
  EXPECT_TRUE(player.IsOwner(&ball));
  player.OwnItem(engine::Node::Create("Chair"));
  EXPECT_FALSE(player.IsOwner(&ball));  // pushed out
  EXPECT_TRUE(player.IsOwner(&box));
  // Ball twice, box and chair: owning a thing again is reported too, though it adds no entry.
  EXPECT_EQ(owned, 4);
}

TEST(PlayerHandlerTest, AnswersWithoutAPlayerInTheScene) {
  engine::test::TestEngine engine;
  PlayerManagerData data;
  PlayerHandler player({}, data);
  EXPECT_EQ(player.GetPosition(), engine::Vec3());
  EXPECT_EQ(player.GetDirection(), engine::Vec3::Forward());
  EXPECT_EQ(player.GetHealth(), 0);
  EXPECT_FALSE(player.IsPlayerDamageSource(nullptr));
  player.RemoveProtection();
  EXPECT_FALSE(player.IsProtected());
}

}  // namespace
}  // namespace player
