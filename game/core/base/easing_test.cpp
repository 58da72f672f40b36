#include "game/core/base/easing.h"

#include <gtest/gtest.h>

namespace core {
namespace {

TEST(EasingTest, FollowsAlikeAtAnyFrameRate) {
  EXPECT_FLOAT_EQ(Lerp::Value(10.0f, 0.0f, 0.1f, 1 / 60.0f), 9);
  float twice = Lerp::Value(Lerp::Value(10.0f, 0.0f, 0.1f, 1 / 120.0f), 0.0f, 0.1f, 1 / 120.0f);
  EXPECT_NEAR(twice, 9, 1e-5);
  EXPECT_EQ(Lerp::Value(10.0f, 0.0f, 1, 0), 10);
  EXPECT_EQ(Lerp::Value(10.0f, 0.0f, 1, 0.1f), 0);
  EXPECT_NEAR(Lerp::Angle(350, 10, 0.5f, 1 / 60.0f), 0, 1e-4);
  EXPECT_GT(Lerp::Angle(10, 350, 0.5f, 1 / 60.0f), 350);
}

TEST(EasingTest, RoundsCorners) {
  auto corner = Cutmul::SmoothCorner(5, {0, 0, 0}, {5, 0, 0}, {5, 0, 5});
  ASSERT_EQ(corner.size(), 6u);
  EXPECT_EQ(corner.back(), engine::Vec3(5, 0, 5));
  EXPECT_EQ(Cutmul::SmoothCorner(10, {}, {}, {}).size(), 10u);
}

}  // namespace
}  // namespace core
