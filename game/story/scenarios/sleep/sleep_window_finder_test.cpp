#include "game/story/scenarios/sleep/sleep_window_finder.h"

#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "engine/testing/test_engine.h"
#include "game/story/scenarios/sleep/bed_sleep_spot.h"
#include "game/story/scenarios/sleep/sleep_settings.h"

namespace story {
namespace {

using engine::Node;
using engine::Vec3;

Node& AddBox(Vec3 center, Vec3 size, Node* parent = nullptr) {
  Node& node = Node::Create("Box", parent);
  node.SetPosition(center);
  node.AddComponent<engine::BoxCollider>(size);
  return node;
}

TEST(SleepWindowTest, AWindowCountsWhenOneCanStandBeforeItInTheSameRoom) {
  struct Case {
    const char* what;
    Vec3 glass, obstacleAt, obstacle;
    bool isPartOfBed, isFound;
  };
  const Vec3 pane(2, 1.2f, 0.05f), away(0, 0, -5), small(1, 1, 1);
  for (const Case& c : {Case{"free", pane, away, small, false, true},
                        Case{"skylight", {2, 0.05f, 2}, away, small, false, false},
                        Case{"wardrobe", pane, {0, 1, 1.5f}, {1, 1.9f, 0.5f}, false, true},
                        Case{"wall", pane, {0, 1, 1.5f}, {5, 3, 0.2f}, false, false},
                        Case{"clutter", pane, {0, 1.5f, 4.5f}, {1.9f, 1, 0.2f}, false, false},
                        Case{"bed", pane, {0, 1.5f, 4.5f}, {1.9f, 1, 0.2f}, true, true}}) {
    engine::test::TestEngine engine;
    auto& bed = Node::Create("Bed").AddComponent<BedSleepSpot>();
    bed.lyingPoint = bed.GetNode();
    AddBox({0, 1.5f, 5}, c.glass).AddComponent<SleepWindow>();
    AddBox(c.obstacleAt, c.obstacle, c.isPartOfBed ? &bed.GetNode() : nullptr);

    auto view = SleepWindowFinder::TryFind(bed, SleepSettings(), 60);
    ASSERT_EQ(view.has_value(), c.isFound) << c.what;
    if (!view) continue;
    EXPECT_NEAR(view->position.z, 3.75f, 0.06f) << c.what;
    EXPECT_GT(view->rotation.Forward().z, 0.99f) << c.what;
    EXPECT_GT(view->rotation.Forward().y, 0.1f) << c.what;
  }
}

}  // namespace
}  // namespace story
