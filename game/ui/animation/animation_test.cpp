#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/graphic.h"
#include "game/ui/animation/idle_animations.h"
#include "game/ui/animation/shows.h"
#include "game/ui/animation/ui_animations.h"

namespace ui {
namespace {

using engine::Node;
using engine::Vec3;

class AnimationTest : public testing::Test {
 protected:
  AbstractRunnable& Heard(AbstractRunnable& runnable) {
    runnable.Events().onStarted.Add([this] { heard += "started "; });
    runnable.Events().onComplete.Add([this] { heard += "complete "; });
    runnable.Events().onStopped.Add([this] { heard += "stopped "; });
    return runnable;
  }
  std::string heard;
  engine::test::TestEngine engine;
  Node& node = Node::Create("Thing");
};

TEST_F(AnimationTest, WhatIsMovedWhileItShakesEndsAtItsNewPlace) {
  shows::Shake(node).Run();
  engine.Seconds(0.2);
  node.SetLocalPosition(node.LocalPosition() + Vec3(0, 30, 0));
  engine.Seconds(0.5);
  EXPECT_LT(Vec3::Distance(node.LocalPosition(), {0, 30, 0}), 0.01f);
}

TEST_F(AnimationTest, OneTweenWaitsRunsAndStopsWhereItIs) {
  auto& move = node.AddComponent<AniChangeLocalPosition>(
      AnimationParameters{.duration = 1, .delay = 0.5f, .easingName = core::EasingName::EaseLinear});
  move.finishPosition = {10, 0, 0};
  Heard(move).Run();
  move.Stop();
  EXPECT_EQ(heard, "") << "it has no target";

  move.element = node;
  move.Run();
  engine.Seconds(0.3);
  EXPECT_FALSE(move.InProgress());
  engine.Seconds(0.72);
  EXPECT_TRUE(move.InProgress());
  move.Stop();
  engine.Seconds(1);
  EXPECT_NEAR(node.LocalPosition().x, 5, 0.3f);
  EXPECT_EQ(heard, "started stopped ");

  node.SetActive(false);
  AniShorts::RunOrForce(move);
  EXPECT_EQ(node.LocalPosition().x, 10);
}

TEST_F(AnimationTest, AParallelGroupCompletesOnceWithItsSlowestChild) {
  Heard(shows::Together(node, {shows::Hold(node, 0.1f), shows::Hold(node, 1), shows::Hold(node, 0.2f)}))
      .Run();
  engine.Seconds(0.9);
  EXPECT_EQ(heard, "started ");
  engine.Seconds(0.2);
  EXPECT_EQ(heard, "started complete ");
}

TEST_F(AnimationTest, ASequenceGetsPastAChildThatCompletesAtOnce) {
  auto& sequence = Heard(shows::Sequence(node, {shows::Together(node, {}), shows::Hold(node, 1)}));
  sequence.Run();
  EXPECT_FALSE(sequence.InProgress()) << "its last child has begun";
  engine.Seconds(0.9);
  EXPECT_EQ(heard, "started ");
  engine.Seconds(0.2);
  EXPECT_EQ(heard, "started complete ");
}

TEST_F(AnimationTest, AWaitGroupHoldsTheFirstCallbackUntilAllHaveCompleted) {
  auto &quick = shows::Hold(node, 0.1f), &slow = shows::Hold(node, 1);
  AniWaitGroup group({quick, slow});
  group.AddListeners();
  group.Run(quick);
  group.Run(slow);
  group.RunAfterAll([&] { heard += "first "; });
  group.RunAfterAll([&] { heard += "second "; });
  engine.Seconds(0.5);
  EXPECT_EQ(heard, "");
  engine.Seconds(0.6);
  EXPECT_EQ(heard, "first ");
}

TEST_F(AnimationTest, InAPauseOnlyAnAbsoluteImageColourGoesOn) {
  engine::TheClock().SetTimeScale(0);
  for (bool relative : {false, true}) {
    auto& image = Node::Create("Image").AddComponent<engine::Image>();
    auto& tint = node.AddComponent<UIAniChangeImageColor>(
        AnimationParameters{.ignoreTimeScale = true, .isRelative = relative, .duration = 0.2f});
    tint.image = image;
    tint.finishColor = {1, 0, 0};
    tint.Run();
    engine.Seconds(0.3);
    EXPECT_EQ(image.color.g, relative ? 1 : 0);
  }
}

TEST_F(AnimationTest, AWorldIconTriggeredTwiceComesBackAndStopsSpinning) {
  auto& icon = node.AddComponent<AniWorldIcon>();
  for (int i = 0; i < 2; ++i) {
    icon.TriggeredState();
    engine.Seconds(1);
    EXPECT_GT(node.LocalPosition().y, 0.25f);
  }
  engine.Seconds(2);
  engine::Quat before = node.LocalRotation();
  engine.Frames(1);
  EXPECT_LT(engine::Quat::Angle(before, node.LocalRotation()), 5);
  EXPECT_LE(std::fabs(node.LocalPosition().y), 0.201f);
}

}  // namespace
}  // namespace ui
