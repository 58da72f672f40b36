#include "game/map/routes/navigation_corridor.h"

#include <gtest/gtest.h>

#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"

namespace map {
namespace {

TEST(NavigationCorridorTest, PullsToItsMiddleAndFadesBeyondItsBox) {
  engine::test::TestEngine running;
  engine::Node& pier = engine::Node::Create("pier");
  pier.SetPose({100, 0, 0}, engine::Quat::Yaw(90));  // 100 m along x, 10 m wide
  pier.AddComponent<NavigationCorridor>();
  struct Case {
    engine::Vec3 point;
    float weight, across;
  };
  for (Case one : {Case{{100, 0, 4}, 1, 0},
                   {{100, 0, 4}, 0.5f, 2},
                   {{100, 0, 6.5f}, 1, 3.25f},
                   {{157.5f, 0, 4}, 1, 2},
                   {{100, 4, 4}, 1, 4},
                   {{170, 0, 4}, 1, 4}}) {
    engine::Vec3 pulled = NavigationCorridor::Straighten(one.point, one.weight);
    EXPECT_NEAR(pulled.z, one.across, 0.01f) << one.point.x;
    EXPECT_NEAR(pulled.x, one.point.x, 0.01f);
  }
  EXPECT_TRUE(NavigationCorridor::Touches({160, 0, 50}, {160, 0, -50}));
  pier.SetActive(false);
  EXPECT_FALSE(NavigationCorridor::Any());
}

}  // namespace

}  // namespace map
