/*
 * Checks the lane that ProcessRoadPath makes of road points: first its offset and the dropping of
 * needless points, then that a right-angled turn to either side gives a route whose bends a car
 * can steer.
 */
#include "game/npc/traffic/path_handler.h"

#include <gtest/gtest.h>

#include "engine/testing/test_engine.h"
#include "game/vehicles/physics/traffic/traffic_route.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_settings.h"

namespace npc {
namespace {

using engine::Vec3;
using Path = PathHandler::Path;

constexpr WaypointSettings kLane{0, 0, 2.5f};

TEST(LaneTest, KeepsRightAndDropsWhatIsStraight) {
  engine::test::TestEngine engine;
  EXPECT_TRUE(PathHandler::ProcessRoadPath(Path{{0, 0, 0}}, kLane).empty());
  EXPECT_EQ(PathHandler::ProcessRoadPath(Path{{0, 0, 0}, {0, 0, 10}, {0, 0, 20}}, kLane),
            (Path{{2.5f, 0, 0}, {2.5f, 0, 20}}));
}

TEST(LaneTest, TurnsAtAJunctionCanBeSteeredByACar) {
  engine::test::TestEngine engine;
  // About 0.275 per metre, a radius of some 3.6 m: 35 degrees of steering over 2.8 m, with a tenth
  // to spare.
  const float tightest = std::tan(35 * engine::kDegToRad) / 2.8f * 1.1f;
  for (float side : {1.0f, -1.0f}) {
    Path road;
    for (int i = -3; i <= 3; ++i)
      road.push_back(i < 0 ? Vec3(0, 0, 12.5f * float(i)) : Vec3(12.5f * float(i) * side, 0, 0));
    Path lane = PathHandler::ProcessRoadPath(road, kLane);
    // Heading for +x the right-hand side is -z, heading for -x it is +z.
    EXPECT_NEAR(lane.back().z, -2.5f * side, 0.01f);
    auto route = vehicles::TrafficRoute::TryCreate(lane, false, {}, tightest, 2.8f);
    ASSERT_TRUE(route);
    for (int i = 0; i < route->Count(); ++i) EXPECT_LE(std::fabs((*route)[i].Curvature), tightest);
  }
}

}  // namespace
}  // namespace npc
