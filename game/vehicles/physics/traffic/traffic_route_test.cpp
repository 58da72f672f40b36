/*
 * Checks building, lookup and projection of routes on small paths with easy numbers, and the
 * contact times of moving boxes. The routes come from one helper with default settings, so the
 * expected values hold for those. Tables of cases print the name of the one that fails.
 */
#include "game/vehicles/physics/traffic/traffic_route.h"

#include <gtest/gtest.h>

#include "game/vehicles/physics/traffic/traffic_body_bounds.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_settings.h"

namespace vehicles {
namespace {

using engine::Vec3;

// With no limit on curvature, corners take their shape from the settings alone; the 2.8 m
// wheelbase sets the headings.
auto Route(std::vector<Vec3> points, bool looped = false) {
  return TrafficRoute::TryCreate(points, looped, TrafficVehicleSettings(), kUnlimited, 2.8f);
}

TEST(TrafficRouteTest, RefusesWhatCannotBeDriven) {
  struct Case {
    const char* what;
    std::vector<Vec3> points;
    bool looped, made;
  };
  // The hairpin turns by 150 degrees, beyond the 135 allowed. The long line would fit into 32768
  // samples only if they were at least 0.61 m apart.
  for (const Case& c : std::vector<Case>{
           {"one point", {{0, 0, 0}}, false, false},
           {"a point twice", {{0, 0, 0}, {0.03f, 0, 0}, {0, 0, 9}}, false, true},
           {"one point above another", {{0, 0, 0}, {0.03f, 1, 0}, {0, 0, 9}}, false, false},
           {"a hairpin", {{0, 0, 0}, {0, 0, 20}, {10, 0, 2.7f}}, false, false},
           {"not a number", {{0, 0, 0}, {NAN, 0, 20}}, false, false},
           {"too long", {{0, 0, 0}, {0, 0, 20000}}, false, false},
           {"a loop of two", {{0, 0, 0}, {0, 0, 20}, {0, 0, 0}}, true, false},
           {"a closed loop", {{0, 0, 0}, {0, 0, 20}, {20, 0, 20}, {20, 0, 0}, {0, 0, 0}}, true, true}}) {
    EXPECT_EQ(Route(c.points, c.looped) != nullptr, c.made) << c.what;
  }
}

TEST(TrafficRouteTest, CutsACornerWithoutLeavingThePath) {
  for (float side : {1.0f, -1.0f}) {
    auto route = Route({{0, 0, 0}, {0, 0, 20}, {20 * side, 0, 20}});
    ASSERT_TRUE(route);
    // `side` makes the left bend's negative curvature positive, so one bound serves both.
    EXPECT_GT(route->Evaluate(route->Length() / 2).Curvature * side, 0.1f);
    for (int i = 1; i < route->Count(); ++i) {
      const TrafficRouteSample& sample = (*route)[i];
      // The legs lie at x = 0 and z = 20, so this is the distance to the nearer one.
      EXPECT_LE(std::min(std::fabs(sample.Position.x), 20 - sample.Position.z), 1.501f);
      EXPECT_LT(Vec3::Angle((*route)[i - 1].Forward, sample.Forward), 8);
    }
    EXPECT_EQ(route->FindNextPointIndex(5), 1);
    EXPECT_EQ(route->FindNextPointIndex(30), 2);
  }
}

TEST(TrafficRouteTest, DistancesClampOrWrapAndProjectionsKeepToTheirWindow) {
  auto line = Route({{0, 0, 0}, {0, 0, 40}});
  EXPECT_EQ(line->PositionAt(-5), Vec3());
  float distance = 0;
  // The 3 m of height do not count, only the 0.5 m aside.
  EXPECT_TRUE(line->TryProjectWindow({0.5f, 3, 30}, 0, 40, 1, distance));
  EXPECT_NEAR(distance, 30, 0.01f);
  EXPECT_FALSE(line->TryProjectWindow({0.5f, 0, 30}, 0, 20, 1, distance));
  EXPECT_FALSE(line->TryProjectEntry({0.5f, 0, 30}, 1, distance));

  auto loop = Route({{0, 0, 0}, {0, 0, 30}, {30, 0, 30}, {30, 0, 0}}, true);
  Vec3 beforeTheEnd = loop->PositionAt(loop->Length() - 5);
  EXPECT_LT(Vec3::Distance(loop->PositionAt(-5), beforeTheEnd), 0.01f);
  // The window crosses the seam, yet the distance comes back within the loop.
  EXPECT_TRUE(loop->TryProjectWindow(beforeTheEnd, -10, 10, 1, distance));
  EXPECT_NEAR(distance, loop->Length() - 5, 0.05f);
}

TEST(TrafficPredictionTest, TellsWhenTwoBoxesTouch) {
  const TrafficBodyBounds car({}, {1, 1, 2}, Vec3::Forward());
  struct Case {
    const char* what;
    Vec3 at, velocity;
    float time;
  };
  // The other box is turned sideways and reaches 1 m along z from its centre. Oncoming thus leaves
  // 13 - 2 - 1 = 10 m, or 1 s at 10 m/s; too far off needs 3.7 s, beyond the 2 s looked ahead.
  for (const Case& c :
       {Case{"overlapping", {1, 0, 0}, {}, 0}, Case{"apart", {0, 0, 9}, {}, kUnlimited},
        Case{"oncoming", {0, 0, 13}, {0, 0, -10}, 1}, Case{"leaving", {0, 0, 9}, {0, 0, 10}, kUnlimited},
        Case{"crossing", {8, 0, 0}, {-10, 0, 0}, 0.5f},
        Case{"on a bridge", {8, 3, 0}, {-10, 0, 0}, kUnlimited},
        Case{"too far off", {0, 0, 40}, {0, 0, -10}, kUnlimited}}) {
    float time = 0;
    TrafficCollisionPrediction::TryGetContactTime(car, {}, {c.at, {1, 1, 2}, Vec3::Right()}, c.velocity, 2,
                                                  time);
    EXPECT_FLOAT_EQ(time, c.time) << c.what;
  }
}

}  // namespace
}  // namespace vehicles
