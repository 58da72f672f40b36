/*
 * Tests a MotionPlayer on a small two-node scene whose motion set is written in the fixture as
 * JSON. Each test plays motions by name, parameter or trigger, lets the test engine run some
 * frames, then compares the hand's position, the marks heard or the motion playing. The expected
 * numbers fit a frame of 0.02 seconds.
 */
#include "engine/anim/motion_player.h"

#include <gtest/gtest.h>

#include "engine/data/archive.h"
#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"

namespace engine {
namespace {

class MotionPlayerTest : public testing::Test {
 protected:
  MotionPlayerTest() {
    Archive::Read(Json::Parse(R"({ "fade": 0.1, "motions": [
      { "name": "Idle", "length": 1, "loops": true },
      { "name": "Walk", "length": 0.5, "loops": true, "marks": [ { "time": 0, "name": "Step" } ],
        "tracks": [ { "name": "Hand", "keys": [ { "time": 0, "position": [0, 2, 0] } ] } ] },
      { "name": "Fire", "length": 0.4, "marks": [ { "time": 0.2, "name": "Hit" } ], "tracks": [ { "name": "Hand",
        "keys": [ { "time": 0, "position": [0, 0, 0], "ease": "Linear" }, { "time": 0.4, "position": [0, 0, 4] } ] } ] } ],
      "states": [ { "parameter": "State", "value": 0, "motion": "Idle" },
                  { "parameter": "State", "value": 1, "motion": "Walk" },
                  { "parameter": "State", "value": 2, "motion": "Fire" } ] })"),
                  set);
    hand.SetLocalPosition({1, 0, 0});
    player.OnMark.Add([this](const std::string& name) { marks += name + " "; });
  }

  // Members are built in this order: the engine stands before the nodes, and the player gets the
  // address of a set that the constructor body fills afterwards.
  test::TestEngine engine;
  MotionSet set;
  Node& node = Node::Create("Arm");
  Node& hand = Node::Create("Hand", &node);
  MotionPlayer& player = node.AddComponent<MotionPlayer>(&set);
  std::string marks;
};

TEST_F(MotionPlayerTest, AMotionMovesItsNodeFromRestRaisesItsMarkOnceAndEnds) {
  player.Play("Fire");
  player.SetInteger("State", 2);
  engine.Frames(5);
  // After 0.1 of 0.4 seconds Fire is a quarter of the way to z = 4, and this adds to the rest
  // place (1, 0, 0).
  EXPECT_NEAR(Vec3::Distance(hand.LocalPosition(), {1, 0, 1}), 0, 1e-4f);
  EXPECT_EQ(marks, "");
  engine.Seconds(2);
  EXPECT_EQ(marks, "Hit ");
  EXPECT_EQ(hand.LocalPosition(), Vec3(1, 0, 0));
}

TEST_F(MotionPlayerTest, StatesFadeIntoEachOtherAndLayersAddUp) {
  player.SetInteger("State", 1);
  engine.Frames(2);
  // 0.04 seconds into a fade of 0.1 gives Walk a weight of 0.4, and 0.4 * 2 is 0.8.
  EXPECT_NEAR(hand.LocalPosition().y, 0.8f, 1e-4f);
  engine.Frames(58);
  // Sixty frames make 1.2 seconds, so Walk, 0.5 long, passes its start at 0, 0.5 and 1.
  EXPECT_EQ(marks, "Step Step Step ");
  player.Play("Fire", {.layer = 1});
  player.SetLayerWeight(1, 0.5f);
  engine.Frames(5);
  // x is the rest place, y comes from Walk, and z is Fire's 1 at half weight.
  EXPECT_NEAR(Vec3::Distance(hand.LocalPosition(), {1, 2, 0.5f}), 0, 1e-4f);
}

TEST_F(MotionPlayerTest, AfterATriggerTheStateComesBack) {
  player.SetInteger("State", 1);
  player.SetTrigger("Fire");
  engine.Seconds(0.6);
  EXPECT_TRUE(player.IsPlaying("Walk"));
}

TEST_F(MotionPlayerTest, WhatIsAskedOrUnfinishedWhileItIsOffIsForgotten) {
  player.Play("Fire");
  // Stops short of the Hit mark at 0.2 seconds, so a mark heard later would mean that Fire had
  // gone on or begun again.
  engine.Frames(2);
  node.SetActive(false);
  player.SetTrigger("Fire");
  node.SetActive(true);
  engine.Seconds(1);
  EXPECT_EQ(marks, "");
  EXPECT_TRUE(player.IsPlaying("Idle"));
}

}  // namespace
}  // namespace engine
