/*
 * Checks paths, nearest points, rays and random points on a small world with a wall, a house and
 * the sea. The fixture builds the mesh again for each test, so a test may replace it without
 * touching the others. The limits follow from the sizes of the boxes in the source, and have to
 * change with them.
 */
#include "engine/nav/navigation.h"

#include <gtest/gtest.h>

#include "engine/base/rng.h"

namespace engine {
namespace {

constexpr Bounds kAll{{-127, -20, -127}, {127, 20, 127}};

// Land for z < 40 with a wall across it that has a gap of 3 m at its right end, a ramp onto a roof, and the sea.
NavSource Island() {
  NavSource source;
  // This one only turns a name into the number of its area; it needs no mesh for that.
  Navigation names;
  int water = names.FindArea("Water");
  source.AddBox({{0, -0.5f, -40}, {}}, {256, 1, 160});
  source.AddBox({{0, -10.5f, 84}, {}}, {256, 1, 88});
  // Both triangles wind so that their normals point up; otherwise the water would not count as
  // ground.
  Vec3 sea[6] = {{-128, -1, 40}, {-128, -1, 128}, {128, -1, 128},
                 {-128, -1, 40}, {128, -1, 128},  {128, -1, 40}};
  source.Add(sea, water);
  // This lies between the water at -1 and its bed at -10, so the bed is dropped and the surface
  // stays.
  source.deepest = -1.5f;
  source.AddBox({{-15.5f, 2, 0}, {}}, {225, 4, 1}, 1);
  source.AddBox({{-60, 2, -40}, {}}, {10, 4, 10});
  // Over its 20 m the slab rises 20 * sin(12 degrees), about 4.2 m, which is enough to join the
  // ground to the roof at 4 m.
  source.AddBox({{-60, 1.8f, -54.5f}, Quat::FromEuler(-12, 0, 0)}, {4, 0.4f, 20});
  return source;
}

float LengthOf(const std::vector<Vec3>& path) {
  float length = 0;
  for (size_t i = 1; i < path.size(); ++i) length += Vec3::Distance(path[i - 1], path[i]);
  return length;
}

class NavigationTest : public testing::Test {
 protected:
  // The members below are set before this body runs, so agent types are looked up while there is
  // no mesh yet.
  NavigationTest() { navigation.BuildNow(Island(), kAll); }
  Navigation navigation;
  int humanoid = navigation.FindAgentType("Humanoid");
  int vehicle = navigation.FindAgentType("Vehicle");
  int boat = navigation.FindAgentType("Boat");
  std::vector<Vec3> path;
};

TEST_F(NavigationTest, PathsLeadAroundWallsAndOverTiles) {
  Vec3 from(-90, 0, -10), to(-90, 0, 10);
  ASSERT_EQ(navigation.FindPath(from, to, humanoid, kAllAreas, path), PathState::Complete);
  EXPECT_LT(Vec3::Distance(path.front(), from), 0.3f);
  EXPECT_LT(Vec3::Distance(path.back(), to), 0.3f);
  // The wall ends at x = 97, which is 187 m from x = -90, there and back again. Straight through
  // the wall it would be 20 m.
  EXPECT_GT(LengthOf(path), 2 * 185) << "it goes through the wall";
  EXPECT_LT(LengthOf(path), 2 * 195);
  // The wall's faces are at z = -0.5 and 0.5, so a corner must keep 0.3 m from them or lie beyond
  // the end.
  for (Vec3 corner : path)
    EXPECT_TRUE(std::fabs(corner.z) > 0.8f || corner.x > 97.3f) << corner.x << " " << corner.z;
  // Onto the roof by the ramp.
  ASSERT_EQ(navigation.FindPath({-80, 0, -40}, {-60, 4, -38}, humanoid, kAllAreas, path),
            PathState::Complete);
  // In a straight line it is about 20 m, but the ramp's foot is near z = -64, on the far side from
  // the goal.
  EXPECT_GT(LengthOf(path), 40);
  EXPECT_NEAR(path.back().y, 4, 0.25f);
  // Nobody gets to where the mesh does not lead.
  EXPECT_EQ(navigation.FindPath(from, {500, 0, 0}, humanoid, kAllAreas, path), PathState::None);
}

TEST_F(NavigationTest, ThereIsNoGroundInsideASolidHouse) {
  for (int agent : {humanoid, vehicle})
    EXPECT_FALSE(navigation.FindNearest({-60, 0, -40}, 2, agent, kAllAreas));
  EXPECT_TRUE(navigation.FindNearest({-60, 4, -40}, 0.5f, humanoid, kAllAreas)) << "but on its roof";
}

TEST_F(NavigationTest, EveryAgentHasItsOwnGround) {
  NavHit hit;
  EXPECT_TRUE(navigation.FindNearest({0, 0, 100}, 5, boat, kAllAreas, &hit));
  EXPECT_EQ(hit.area, navigation.FindArea("Water"));
  EXPECT_NEAR(hit.position.y, -1, 0.3f);
  EXPECT_FALSE(navigation.FindNearest({0, 0, -40}, 5, boat, kAllAreas));
  EXPECT_FALSE(navigation.FindNearest({0, 0, 100}, 5, vehicle, kAllAreas));
  // The search reaches from -15 up to -5, so the water at -1 cannot be what it finds.
  EXPECT_FALSE(navigation.FindNearest({0, -10, 100}, 5, humanoid, kAllAreas)) << "the sea bed";
  EXPECT_TRUE(navigation.FindNearest({0, 0, 100}, 5, humanoid, kAllAreas));
  EXPECT_FALSE(navigation.FindNearest({0, 0, 100}, 5, humanoid, ~navigation.MaskOf({"Water", "Deck"})));
  // So near a wall only people can stand.
  EXPECT_TRUE(navigation.FindNearest({0, 0, -1.4f}, 0.4f, humanoid, kAllAreas));
  // The point is 0.9 m from the wall's face, and the search gets at most 0.4 m further away.
  EXPECT_FALSE(navigation.FindNearest({0, 0, -1.4f}, 0.4f, vehicle, kAllAreas));
  EXPECT_FALSE(navigation.FindNearest({0, 0, -40}, 5, navigation.FindAgentType("Snail"), kAllAreas));
}

TEST_F(NavigationTest, PathsLeadRoundAPoolUnlessTheyEndInIt) {
  NavSource ground = Island();
  ground.AddBox({{60, 0, -70}, {}}, {8, 0.6f, 14}, navigation.FindArea("Avoided"));
  navigation.BuildNow(ground, kAll);
  ASSERT_EQ(navigation.FindPath({50, 0, -70}, {70, 0, -70}, humanoid, kAllAreas, path), PathState::Complete);
  // Straight across it is 20 m; around a corner of the pool and back it is about 26 m. The second
  // path ends in the middle of the pool, 10 m away, and may go straight in.
  EXPECT_GT(LengthOf(path), 23);
  ASSERT_EQ(navigation.FindPath({50, 0, -70}, {60, 0, -70}, humanoid, kAllAreas, path), PathState::Complete);
  EXPECT_LT(LengthOf(path), 11);
}

TEST_F(NavigationTest, RaysStopAtEdgesAndRandomPointsStayInTheirCircle) {
  NavHit hit;
  EXPECT_FALSE(navigation.Raycast({0, 0, -50}, {20, 0, -60}, humanoid, kAllAreas, &hit));
  // A ray that meets no edge reports its end as the position.
  EXPECT_NEAR(hit.position.x, 20, 0.01f);
  EXPECT_TRUE(navigation.Raycast({0, 0, -10}, {0, 0, 10}, humanoid, kAllAreas, &hit));
  // The mesh ends an agent's radius before the wall's face at -0.5, and the normal points back to
  // where the ray came from.
  EXPECT_NEAR(hit.position.z, -1.2f, 0.5f);
  EXPECT_LT(hit.normal.z, -0.9f);
  Rng random(3);
  float farthest = 0;
  for (int i = 0; i < 100; ++i) {
    Vec3 point;
    ASSERT_TRUE(navigation.FindRandomPoint({0, 0, -20}, 15, humanoid, kAllAreas, random, &point));
    EXPECT_LE((point - Vec3(0, 0, -20)).Flat().Length(), 15.01f);
    EXPECT_TRUE(navigation.FindNearest(point, 0.1f, humanoid, kAllAreas));
    farthest = std::max(farthest, (point - Vec3(0, 0, -20)).Flat().Length());
  }
  // Points that crowd around the centre would pass the checks above, but not this one.
  EXPECT_GT(farthest, 10);
}

}  // namespace
}  // namespace engine
