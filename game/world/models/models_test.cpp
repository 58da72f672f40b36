// Every house and every prop that stands in the city, as the city orders them.

#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <set>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/world/city/city.h"

namespace world {
namespace {

// Three indices make one triangle, so vertices that triangles share do not change the count.
size_t Triangles(const Part& part, int level) { return part.levels[level].indices.size() / 3; }

// Compares the indices and the vertex positions only: two meshes that differ in colour, surface or
// normals still count as the same. The sizes must be compared first, because std::equal is given
// no end for b and reads as many vertices from it as a has.
bool IsSame(const Mesh& a, const Mesh& b) {
  return a.indices == b.indices && a.vertices.size() == b.vertices.size() &&
         std::equal(
             a.vertices.begin(), a.vertices.end(), b.vertices.begin(),
             [](const engine::Vertex& v, const engine::Vertex& w) { return v.position == w.position; });
}

struct ModelsTest : testing::Test {
  // Runs once for the whole suite, so all tests share one city. They get it as const; a test that
  // wants another order has to copy it first.
  static void SetUpTestSuite() {
    engine = std::make_unique<engine::Engine>(engine::EngineOptions{.simulatedClock = true});
    city = City::Make(engine::TheContent());
  }
  // Lets go in the reverse order of the making, so the engine outlives the fixture's hold on the
  // city.
  static void TearDownTestSuite() {
    city.reset();
    engine.reset();
  }
  static inline std::unique_ptr<engine::Engine> engine;
  static inline std::shared_ptr<const City> city;
};

TEST_F(ModelsTest, HousesGetSimplerWithDistanceAndAreSolid) {
  std::map<std::string, std::array<size_t, 4>> sums;  // by kind: the three levels, and how many houses
  for (const PlacedBuilding& building : city->Plan().buildings) {
    // A copy, since farOnly is set on it further down and the plan is const.
    BuildingOrder order = building.order;
    auto& sum = sums[order.kind];
    // Only the first 25 houses of a kind are built and checked; the sums and the averages cover
    // just these.
    if (sum[3] >= 25) continue;
    Part part = Recipes::FindBuilding(order.kind)(order);
    for (int level = 0; level < Part::kLevels; ++level) sum[size_t(level)] += Triangles(part, level);
    ++sum[3];
    EXPECT_GT(Triangles(part, 0), 0u) << building.name;
    if (order.kind != "FerrisWheel") EXPECT_FALSE(part.colliders.empty()) << building.name;
    for (const Mesh& mesh : part.levels) {
      engine::Bounds bounds = mesh.GetBounds();
      EXPECT_LT(bounds.max.y, 125) << building.name;
      EXPECT_GT(bounds.min.y, -12) << building.name;
    }
    // Built again for the horizon alone, a house must give the same last level, index by index and
    // in the same order. A recipe whose far shape depends on what it did for the nearer levels
    // fails here.
    order.farOnly = true;
    Part far = Recipes::FindBuilding(order.kind)(order);
    EXPECT_TRUE(IsSame(far.levels[2], part.levels[2]))
        << building.name << " changes its shape at the horizon";
    EXPECT_EQ(far.colliders.size(), part.colliders.size()) << building.name;
    // Touches made inside ForEachWall would be lacking in the far level, as it skips its walls
    // there. That is why recipes call TouchAwning outside it.
    EXPECT_EQ(part.touches[0], part.touches[2]) << "One walks through a part of " << building.name;
  }
  // The limits hold for the average of a kind, not for each house, and the division drops the
  // remainder: 25 houses with 125,024 triangles give 5000 and still pass. sum[3] is never 0 here,
  // since an entry is made only just before its first house is counted.
  for (auto& [kind, sum] : sums) {
    if (getenv("SHOW_TRIANGLES"))
      std::printf("%-14s %5zu %5zu %4zu\n", kind.c_str(), sum[0] / sum[3], sum[1] / sum[3], sum[2] / sum[3]);
    // Those that stand in rows all over the city.
    static const std::set<std::string> common = {"TownHouse", "Shop", "Villa", "Flats", "Tower", "Warehouse"};
    if (!common.count(kind)) continue;
    EXPECT_LE(sum[0] / sum[3], 5000u) << kind;
    EXPECT_LE(sum[1] / sum[3], 1000u) << kind;
    EXPECT_LE(sum[2] / sum[3], 70u) << kind;
  }
}

// The depth of a picture is too coarse to tell them apart at 240 m, and the two flicker through each other.
TEST_F(ModelsTest, FromAfarPanesKeepTheirDistanceFromTheWall) {
  for (const char* kind : {"Tower", "Hotel", "TownHouse", "Flats", "Hospital"}) {
    const Part part = Recipes::FindBuilding(kind)({.kind = kind, .size = {20, 16}, .floors = 6, .seed = 5});
    int panes = 0;
    for (const engine::Vertex& vertex : part.levels[1].vertices) {
      // The house is 16 m deep, so its front wall stands at z = 8. The normal leaves out the sides
      // of things, and the 0.5 m leave out whatever stands further off.
      const bool isOnFront = vertex.normal.z > 0.99f && std::fabs(vertex.position.z - 8) < 0.5f;
      if (vertex.surface != uint8_t(engine::Surface::Glass) || !isOnFront) continue;
      ++panes;
      // A vertex at 8.12, which is kApart from the wall, passes; one at 8.05 does not.
      EXPECT_GE(vertex.position.z, 8.1f) << kind;
    }
    // Without this, a kind whose panes are not found at all would pass.
    EXPECT_GT(panes, 0) << kind;
  }
}

// Whether something of the mesh lies on the line that runs through x and y from front to back.
bool IsCovered(const Mesh& mesh, float x, float y) {
  // Looks along z, so only x and y count. The point is inside a triangle if it is on the same side
  // of all three edges: 3 for one winding, 0 for the other. For (0,0), (1,0), (0,1) the point
  // (0.2, 0.2) gives 3 and is covered, while (1, 1) gives 2 and is not.
  for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
    int left = 0;
    for (size_t k = 0; k < 3; ++k) {
      const Vec3 from = mesh.vertices[mesh.indices[i + k]].position;
      const Vec3 to = mesh.vertices[mesh.indices[i + (k + 1) % 3]].position;
      left += (to.x - from.x) * (y - from.y) > (to.y - from.y) * (x - from.x);
    }
    if (left == 0 || left == 3) return true;
  }
  return false;
}

TEST_F(ModelsTest, NoSkyShowsBetweenAGableAndItsRoof) {
  const Part shed = Recipes::FindBuilding("KeepersShed")({.kind = "KeepersShed", .size = {4.2f, 3.6f}});
  for (float x : {0.3f, 0.9f, 1.5f, 2.0f}) {
    constexpr float kStep = 0.02f;
    float top = 6, open = 0;
    while (top > 1 && !IsCovered(shed.levels[0], x, top)) top -= kStep;
    // From the first covered height downwards there may be no hole: every uncovered step adds 0.02
    // m, so two of them pass and three fail. If the search from above finds nothing, top ends near
    // 1 and the check against 3 fails.
    for (float y = 1; y < top; y += kStep) open += IsCovered(shed.levels[0], x, y) ? 0 : kStep;
    EXPECT_GT(top, 3) << x;
    EXPECT_LT(open, 0.05f) << x;
  }
}

TEST_F(ModelsTest, PropsAreCheapAndSmallOnesAreNotSeenFromFar) {
  std::set<std::pair<std::string, int>> seen;
  for (const PlacedProp& prop : city->Plan().props) {
    // Each pair of kind and variant is built once, from the first order in the plan that has it.
    if (!seen.insert({prop.order.kind, prop.order.variant}).second) continue;
    Part part = Recipes::FindProp(prop.order.kind)(prop.order);
    std::string name = prop.order.kind + " " + std::to_string(prop.order.variant);
    if (getenv("SHOW_TRIANGLES"))
      std::printf("%-18s %5zu %5zu %4zu\n", name.c_str(), Triangles(part, 0), Triangles(part, 1),
                  Triangles(part, 2));
    EXPECT_GT(Triangles(part, 0), 0u) << name;
    EXPECT_LE(Triangles(part, 0), 1900u) << name;
    EXPECT_LE(Triangles(part, 2), 250u) << name;
    EXPECT_EQ(part.touches[0], part.touches[2]) << "One walks through a part of " << name;
    if (part.mass > 0) EXPECT_EQ(part.colliders.size(), 1u) << name << ": a loose thing is one solid box";
    engine::Bounds room = part.levels[0].GetBounds();
    // Leaves 0.1 m of play on each side. Only the middle of a solid has to lie within, not its
    // whole extent.
    room.min = room.min - Vec3::One() * 0.1f, room.max += Vec3::One() * 0.1f;
    for (const PartCollider& solid : part.colliders) {
      // Relies on the order of the enum: whatever comes after Capsule counts as a hull and is let
      // off the check of its position.
      const bool isHull = solid.kind > PartCollider::Kind::Capsule;
      EXPECT_TRUE(isHull || room.Contains(solid.pose.position)) << name << ": a solid stands beside it";
    }
  }
}

TEST_F(ModelsTest, StringsOfBulbsHangAboveTheCameraBehindAVan) {
  constexpr float kCamera = 4.3f;  // m above the road
  for (const engine::Vertex& v : Recipes::FindProp("BulbString")({}).levels[0].vertices) {
    ASSERT_GT(v.position.y, kCamera);
  }
}

TEST_F(ModelsTest, TwigsHangAboveTheEyesOfWhoWalksBelow) {
  constexpr float kSmallest = 0.8f, kEyes = 1.6f;
  struct {
    const char* tree;
    int variants;
    float slope;  // uphill from the trunk
  } cases[] = {{"Pine", 1, 0.33f}, {"Tree", 5, 0}, {"StreetTree", 3, 0}};
  for (const auto& c : cases) {
    for (int variant = 0; variant < c.variants; ++variant) {
      for (const engine::Vertex& v : Recipes::FindProp(c.tree)({.variant = variant}).levels[0].vertices) {
        const float out = v.position.Flat().Length();
        const bool isTrunk = out < 0.5f || v.position.y < 0.2f;  // or the grate round its foot
        // Takes off the rise of the ground at that distance and then shrinks the height to 0.8.
        // For a pine, a twig 3 m out and 3 m up hangs 3 - 0.99 = 2.01 m above the slope, which
        // gives 1.608 and just passes.
        if (!isTrunk) ASSERT_GT(kSmallest * (v.position.y - c.slope * out), kEyes) << c.tree << variant;
      }
    }
  }
}

// Nobody is spoken to, or hit, through what is solid.
TEST_F(ModelsTest, APoleOfBulbsHidesNobody) {
  constexpr float kEyes = 1.5f;  // m
  for (const PartCollider& solid : Recipes::FindProp("BulbPole")({}).colliders) {
    // The position is the middle of the solid, so half its height is added to get its top. Solids
    // that end below the eyes may be as wide as they like.
    if (solid.pose.position.y + solid.size.y / 2 > kEyes) EXPECT_LT(solid.size.x, 0.2f);
  }
}

}  // namespace
}  // namespace world
