/*
 * Tests the finished city: its description, road graph, solids, props, navigation and the pieces
 * that come and go round the player. One engine and one city are built for the whole suite. Solids
 * gather in `cells` as tests ask for them and stay until the suite ends, so a test may find more
 * of the city solid than it asked for. The clock is simulated, so tests that drop, drive or wait
 * step the engine themselves. Many expected points are plain coordinates of the described city, so
 * moving a street or house there can mean changing numbers here.
 */
#include "game/world/city/city.h"

#include <gtest/gtest.h>

#include <map>
#include <set>
#include <thread>

#include "engine/base/errors.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/nav/nav_surface.h"
#include "engine/nav/navigation.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/physics/static_set.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/testing/traps.h"
#include "game/world/city/pieces/city_cell.h"
#include "game/world/city/pieces/city_navigation.h"
#include "game/world/city/pieces/city_view.h"
#include "game/world/city/pieces/ground.h"

namespace world {
namespace {

constexpr Area kBeach{-200, -200, 200, 200};  // the first district, in whole cells

std::string At(Vec3 p) {
  return "(" + std::to_string(p.x) + ", " + std::to_string(p.y) + ", " + std::to_string(p.z) + ")";
}

class CityTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    engine = std::make_unique<engine::Engine>(engine::EngineOptions{.simulatedClock = true});
    city = City::Make(engine::TheContent());
  }
  static void TearDownTestSuite() {
    // Colliders go before the engine whose physics they stand in. Clearing `shown` with them
    // matters when the suite is repeated in one process: otherwise Solids would take the cells for
    // built.
    cells.clear(), shown.clear();
    city.reset();
    engine.reset();
  }
  // Makes the cells under the area solid, each once for the suite, and hands out the physics to
  // query. Asking again for an area costs little, as `shown` remembers the cells that stand.
  static engine::Physics& Solids(Area area = kBeach.Grown(100)) {
    ShapeStore shapes;
    CellGrid grid(city->Bounds());
    for (size_t index : grid.CellsIn(area)) {
      if (shown.insert(index).second)
        cells.emplace_back(MakeSolids(*city, shapes, grid.AreaOf(index))).colliders->Show();
    }
    return engine::ThePhysics();
  }
  static inline std::set<size_t> shown;
  static inline std::unique_ptr<engine::Engine> engine;
  static inline std::shared_ptr<const City> city;
  static inline std::vector<CellSolids> cells;
};

TEST_F(CityTest, TheDescriptionHasNoMistakes) {
  EXPECT_EQ(city->Plan().problems, std::vector<std::string>());
  for (const std::string& problem : engine::TheContent().CheckAll()) {
    EXPECT_EQ(problem.find("city/"), std::string::npos) << problem;
  }
}

// Place b is misspelt, and d gives a point of interest a "pico", which c may use for parked
// vehicles; both are dropped with a problem each. Place e names nothing at all and stays.
TEST_F(CityTest, APlaceThatNamesNothingIsToldAndLeftOut) {
  CityPart part;
  std::vector<engine::Archive::Problem> problems;
  engine::Archive::Read(engine::Json::Parse(R"({"places": [
                            {"name": "a", "kind": "StandingPeople", "what": "chat"},
                            {"name": "b", "kind": "StandingPeople", "what": "chta"},
                            {"name": "c", "kind": "ParkedVehicles", "what": "pico"},
                            {"name": "d", "kind": "PointOfInterest", "what": "pico"},
                            {"name": "e", "kind": "StandingPeople"}]})"),
                        part, nullptr, &problems, "part");
  std::string left;
  for (const PlaceData& place : part.places) left += place.name;
  EXPECT_EQ(left, "ace");
  ASSERT_EQ(problems.size(), 2u);
  EXPECT_EQ(problems[0].what, "the place \"b\" is left out: there is no \"chta\" in groups/ or units/");
}

// A flood from the road node nearest the origin. Reaching as many nodes as there are roads means
// the net is in one piece, and the assertion inside checks that road links don't lead onto
// pavements.
TEST_F(CityTest, EveryRoadCanBeReached) {
  const RoadGraph& graph = city->Roads();
  std::set<int> reached{graph.Nearest({}, true)};
  for (std::vector<int> open(reached.begin(), reached.end()); !open.empty();) {
    int node = open.back();
    open.pop_back();
    ASSERT_TRUE(graph.nodes[size_t(node)].isRoad);
    for (int other : graph.NeighboursOf(node)) {
      if (reached.insert(other).second) open.push_back(other);
    }
  }
  EXPECT_EQ(std::ssize(reached), std::ranges::count_if(graph.nodes, &RoadGraph::Node::isRoad));
}

TEST_F(CityTest, SearchesTakeTheShortestWayInTheirOwnNet) {
  const RoadGraph& graph = city->Roads();
  auto length = [](const std::vector<Vec3>& path) {
    float sum = 0;
    for (size_t i = 1; i < path.size(); ++i) sum += Vec3::Distance(path[i - 1], path[i]);
    return sum;
  };
  engine::Task<std::vector<Vec3>> drive =
      city->FindRoadPath({-50, 0, 10}, {1100, 0, -1200}, {.tags = 1u << kRoadTag});
  // The search is a task that finishes in a later frame, so it can't be done yet.
  EXPECT_FALSE(drive.IsDone());
  engine->Frame(0.02);
  ASSERT_TRUE(drive.IsSucceeded());
  // The start lies 10 m beside the street and is moved onto its middle line at z = 0.
  EXPECT_EQ(drive.Result().front(), Vec3(-50, 0, 0));
  // From x = -50 to 1100 and from z = 0 to -1200: no way along a right-angled grid is shorter than
  // the sum of both.
  EXPECT_NEAR(length(drive.Result()), 1150 + 1200, 1);
  // Counts the corners sharper than 45 degrees; slight bends between nodes don't count.
  auto turns = [](const std::vector<Vec3>& path) {
    int sum = 0;
    for (size_t i = 2; i < path.size(); ++i)
      sum += Vec3::Angle(path[i - 1] - path[i - 2], path[i] - path[i - 1]) > 45;
    return sum;
  };
  // A cost for turns must pick, among equally long ways, one with few corners, and must not make
  // the way longer. That is why the length is checked again.
  const std::vector<Vec3> plain =
      graph.FindPath({-50, 0, 10}, {1100, 0, -1200}, {.tags = 1u << kRoadTag, .turn = 20});
  EXPECT_NEAR(length(plain), 1150 + 1200, 1);
  EXPECT_LE(turns(plain), 3) << "straight on for as long as that is no longer way";
  // A walk to the middle of a street ends on the pavement beside it, all over the main island.
  std::vector<Vec3> walk = graph.FindPath({-50, 0, 10}, {1100, 0, -1150});
  ASSERT_FALSE(walk.empty());
  EXPECT_NEAR(Vec3::Distance(walk.back(), {1100, 0, -1150}), RoadGraph::kPavementOffset, 0.1f);
  // With no tags allowed there is no net to search, so the path is empty rather than a straight
  // line.
  EXPECT_TRUE(graph.FindPath({}, {100, 0, 0}, {.tags = 0}).empty());
}

// Both lanes of every road, the pass and the bridges too: ground at the height of the line between the nodes, and
// nothing in the way.
TEST_F(CityTest, EveryLaneIsFreeAndHasItsGround) {
  engine::Physics& physics = Solids(city->Bounds());
  const RoadGraph& graph = city->Roads();
  for (const RoadGraph::Link& link : graph.links) {
    Vec3 from = graph.nodes[size_t(link.from)].position, to = graph.nodes[size_t(link.to)].position;
    if (!graph.nodes[size_t(link.from)].isRoad) continue;
    Vec3 way = (to - from).Normalized();
    // The direction has length 1, so its y is the height gained per metre of travel.
    ASSERT_LE(std::fabs(way.y), FreeRoad::kSteepest + 0.002f) << At(from);
    for (float side : {-2.5f, 2.5f}) {
      // A ball of radius 1 whose middle runs 1.3 m above the road's line sweeps from 0.3 to 2.3 m.
      // The ground itself doesn't block it, but whatever stands in the lane does. At 2.5 m to the
      // side it covers 1.5 to 3.5 m from the middle.
      Vec3 start = from + Vec3(way.z, 0, -way.x) * side + Vec3(0, 1.3f, 0);
      ASSERT_FALSE(physics.SphereCast(start, 1, way, Vec3::Distance(from, to)))
          << "blocked after " << At(start);
      // The last sample stays within the link, because road links are at least 11 m long, as
      // RoadNodesAreSpacedSoThatCarsCanTurn checks.
      for (float along : {0.3f, 4.1f, 8.2f}) {
        engine::Hit hit;
        ASSERT_TRUE(physics.Raycast(start + way * along, {0, -1, 0}, 2, engine::kAllLayers, &hit))
            << At(start);
        ASSERT_NEAR(hit.distance, 1.3f, 0.2f) << At(start);
      }
    }
  }
}

// Looks for seams between the ground's colliders, on which a fast body would catch and jump.
TEST_F(CityTest, ABoxSlidesDownTheStreetAtFullSpeedWithoutAHop) {
  Solids();
  engine::Node& node = engine::Node::Create("box");
  node.SetPosition({-100, 0.6f, -2.5f});
  node.AddComponent<engine::BoxCollider>(Vec3(4, 1, 1.8f)).SetMaterial({.friction = 0, .frictionWins = true});
  auto& box = node.AddComponent<engine::RigidBody>(1200.0f);
  // One second to settle, so that the resting height is measured and not assumed.
  for (int i = 0; i < 50; ++i) engine->Frame(0.02);
  const float resting = box.Position().y;
  // 100 km/h is 27.8 m/s. In ten seconds without friction that makes 278 m, from x = -100 to 178,
  // so passing 170 leaves little speed to lose on the way.
  box.SetVelocity({100 / 3.6f, 0, 0});
  for (int i = 0; i < 500; ++i) {
    engine->Frame(0.02);
    ASSERT_LT(box.Position().y, resting + 0.03f) << At(box.Position());
  }
  EXPECT_GT(box.Position().x, 170);
  // The world outlives the test, so the box must go or it would stand in the way of others.
  node.Destroy();
}

TEST_F(CityTest, RoadNodesAreSpacedSoThatCarsCanTurn) {
  const RoadGraph& graph = city->Roads();
  std::map<int, int> exits;
  for (const RoadGraph::Link& link : graph.links) {
    const auto &a = graph.nodes[size_t(link.from)], &b = graph.nodes[size_t(link.to)];
    float length = Vec3::Distance(a.position, b.position);
    if (a.isRoad) {
      EXPECT_GE(length, 11) << At(a.position);
      EXPECT_LE(length, 14) << At(a.position);
      // A link counts as an exit at both of its ends.
      ++exits[link.from], ++exits[link.to];
    } else {
      EXPECT_LE(length, 26) << At(a.position);
    }
  }
  for (size_t i = 0; i < graph.nodes.size(); ++i) {
    const auto& node = graph.nodes[i];
    Vec2 at(node.position.x, node.position.z);
    if (node.isRoad) {
      EXPECT_GE(exits[int(i)], 2) << "a dead end at " << At(node.position);
      EXPECT_NEAR(city->GroundHeight(at), node.position.y, 0.03f) << At(node.position);
    } else if (!city->Plan().roads.DeckHeight(at)) {
      EXPECT_FLOAT_EQ(city->GroundHeight(at), Terrain::kLevel) << "not on a pavement: " << At(node.position);
    }
  }
}

// How high the mesh reaches there; 0 when it doesn't.
float TopOf(const Mesh& mesh, float x, float z) {
  float top = 0;
  for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
    const Vec3 a = mesh.vertices[mesh.indices[i]].position;
    const Vec3 b = mesh.vertices[mesh.indices[i + 1]].position - a;
    const Vec3 c = mesh.vertices[mesh.indices[i + 2]].position - a;
    const float all = b.x * c.z - c.x * b.z;
    const float u = ((x - a.x) * c.z - c.x * (z - a.z)) / all, v = (b.x * (z - a.z) - (x - a.x) * b.z) / all;
    if (u >= 0 && v >= 0 && u + v <= 1) top = std::max(top, a.y + b.y * u + c.y * v);
  }
  return top;
}

// Compares the drawn roof with the solid one at points spread over each house, then shoots a ball
// at it to see whether the solid stops something fast.
TEST_F(CityTest, WhoLandsOnARoofStandsOnIt) {
  engine::Physics& physics = Solids(city->Bounds());
  // The first solid thing met from 200 m above the place, whatever it is: roof, ground or a ball
  // lying there.
  auto solidAt = [&](Vec3 place) {
    engine::Hit hit;
    physics.Raycast(place + Vec3::Up() * 200, {0, -1, 0}, 300, engine::kAllLayers, &hit);
    return hit.point.y;
  };
  std::map<std::string, int> seen;
  std::vector<engine::RigidBody*> balls;
  for (const char* kind : {"TownHouse", "GableHouse", "Villa", "Home", "Warehouse", "Garage", "School",
                           "MarketHall", "TerminalHall"}) {
    int points = 0, hollow = 0;
    for (const PlacedBuilding& house : city->Plan().buildings) {
      // The count rises only for houses of the wanted kind, so at most the first twelve of each
      // are tried.
      if (house.order.kind != kind || ++seen[kind] > 12) continue;
      const Part part = Recipes::FindBuilding(kind)(house.order);
      for (float x : {-0.4f, -0.2f, 0.05f, 0.2f, 0.4f}) {
        for (float z : {-0.4f, -0.2f, 0.05f, 0.2f, 0.4f}) {
          const Vec3 at(x * house.order.size.x, 0, z * house.order.size.y);
          const float drawn = house.position.y + TopOf(part.levels[0], at.x, at.z);
          // More than 0.6 m between what is drawn and what is solid counts as hollow.
          ++points, hollow += std::fabs(drawn - solidAt(house.ToWorld(at))) > 0.6f;
        }
      }
      const Vec3 slope = house.ToWorld({house.order.size.x / 4, 0, house.order.size.y / 4});
      engine::Node& node = engine::Node::Create("ball");
      node.SetPosition({slope.x, solidAt(slope) + 3, slope.z});
      node.AddComponent<engine::SphereCollider>(0.3f);
      balls.push_back(&node.AddComponent<engine::RigidBody>(70.0f));
      // At 30 m/s the ball moves 0.6 m in a frame of 0.02 s, its own diameter, which would carry
      // it through a thin roof if hits were looked for at its resting places alone.
      balls.back()->SetVelocity({0, -30, 0});
    }
    // Less than one point in fifty: twelve houses give 300 points, of which five may differ. A
    // kind that the city lacks fails as well, since 0 is not less than 0.
    EXPECT_LT(hollow * 50, points) << kind;  // a flat one may carry a tank or a lift's hut
  }
  // Twelve frames at 30 m/s make about 7 m, well over the 3 m between ball and roof.
  for (int i = 0; i < 12; ++i) engine->Frame(0.02);
  for (engine::RigidBody* ball : balls) {
    const Vec3 at = ball->Position();
    // The ray from above should meet the ball's own top, 0.3 m over its middle. Had the ball gone
    // through, the ray would stop at the roof above it.
    EXPECT_NEAR(solidAt({at.x, 0, at.z}), at.y + 0.3f, 0.05f) << "it fell through the roof at " << At(at);
    ball->GetNode().Destroy();
  }
}

TEST_F(CityTest, HousesKeepOffTheStreetsAndEachOther) {
  const CityPlan& plan = city->Plan();
  for (size_t i = 0; i < plan.buildings.size(); ++i) {
    const PlacedBuilding& a = plan.buildings[i];
    // Piers are exempt from both checks.
    if (a.order.kind == "Pier") continue;
    for (const Street& street : plan.streets.All()) {
      // The centimetre taken off lets a house stand right at the edge of the pavement; the same
      // margin below lets two houses share a wall.
      EXPECT_FALSE(street.Road(street.pavement - 0.01f).Overlaps(a.area))
          << a.name << " stands on " << street.name;
    }
    for (size_t k = 0; k < i; ++k) {
      const PlacedBuilding& b = plan.buildings[k];
      if (b.order.kind != "Pier")
        EXPECT_FALSE(a.area.Grown(-0.01f).Overlaps(b.area)) << a.name << " and " << b.name;
    }
  }
}

// What the first district must have, by kind.
TEST_F(CityTest, TheFirstDistrictHasEveryPlaceThatTheGameAsksFor) {
  // The numbers are minimums, so adding places to the description doesn't break the test.
  const std::pair<PlaceKind, size_t> wanted[] = {{PlaceKind::RespawnPoint, 3},
                                                 {PlaceKind::PrisonCell, 1},
                                                 {PlaceKind::HospitalWard, 1},
                                                 {PlaceKind::HospitalCamera, 1},
                                                 {PlaceKind::Bed, 2},
                                                 {PlaceKind::BedCamera, 4},
                                                 {PlaceKind::BedWindow, 2},
                                                 {PlaceKind::GarageTrigger, 2},
                                                 {PlaceKind::GarageSpawn, 2},
                                                 {PlaceKind::ShopCounter, 1},
                                                 {PlaceKind::Cashier, 1},
                                                 {PlaceKind::FoodStand, 1},
                                                 {PlaceKind::ShopPopup, 1},
                                                 {PlaceKind::Wardrobe, 1},
                                                 {PlaceKind::Healing, 1},
                                                 {PlaceKind::Arcade, 1},
                                                 {PlaceKind::JobBoard, 1},
                                                 {PlaceKind::JobDestination, 12},
                                                 {PlaceKind::HospitalDropOff, 1},
                                                 {PlaceKind::Kitchen, 1},
                                                 {PlaceKind::Dumpster, 3},
                                                 {PlaceKind::Restricted, 1},
                                                 {PlaceKind::EggBase, 1},
                                                 {PlaceKind::VerityStart, 1},
                                                 {PlaceKind::DreamPodium, 1},
                                                 {PlaceKind::OfferPodium, 1},
                                                 {PlaceKind::MemeCard, 5},
                                                 {PlaceKind::StoryPoint, 15},
                                                 {PlaceKind::Intro, 1},
                                                 {PlaceKind::Outro, 1},
                                                 {PlaceKind::LookOut, 1},
                                                 {PlaceKind::TutorialEnemy, 1},
                                                 {PlaceKind::ProactiveNpc, 12},
                                                 {PlaceKind::Ambience, 2},
                                                 {PlaceKind::PointOfInterest, 3},
                                                 {PlaceKind::Lift, 1}};
  for (auto& [kind, count] : wanted) EXPECT_GE(city->FindAll(kind).size(), count) << engine::NameOf(kind);
  size_t useful = city->FindAll(PlaceKind::GiftChest).size() + city->FindAll(PlaceKind::WeaponStand).size() +
                  city->FindAll(PlaceKind::Pickup).size() + city->FindAll(PlaceKind::Door).size() +
                  city->FindAll(PlaceKind::Lift).size();
  EXPECT_GE(useful, 10u);
  EXPECT_GE(city->FindAll(PlaceKind::ParkedVehicles).size() + city->FindAll(PlaceKind::StandingPeople).size(),
            10u);
  // An unknown name throws, so callers needn't test what Find gives back.
  EXPECT_THROW(city->Find("nowhere"), engine::KeyNotFound);
}

TEST_F(CityTest, EveryPlaceStandsOnSolidFreeGround) {
  engine::Physics& physics = Solids(city->Bounds());
  for (const Place& place : city->Plan().places) {
    // Cameras, windows and ambience may hang in the air, so no ground is asked for below them.
    bool floats = place.kind == PlaceKind::HospitalCamera || place.kind == PlaceKind::BedCamera ||
                  place.kind == PlaceKind::BedWindow || place.kind == PlaceKind::Ambience ||
                  place.kind == PlaceKind::PresentationCamera;
    if (floats) continue;
    auto* unit = engine::TheContent().Find<core::UnitSettings>("units/" + place.what);
    // A boat has water below it instead of ground, so what counts is that nothing solid fills its
    // berth.
    if (unit && unit->unitCategory == core::UnitCategory::Boat) {
      EXPECT_TRUE(physics
                      .OverlapBox(place.position + Vec3(0, 0.5f, 0), {1.4f, 0.9f, 3.8f},
                                  engine::Quat::Yaw(place.yaw), engine::kAllLayers)
                      .empty())
          << place.name << " has no room to float";
      continue;
    }
    engine::Hit hit;
    // The ray begins 0.3 m above the place and reaches 0.7 m below it, so ground that is slightly
    // too high is still found and measured by the next check.
    EXPECT_TRUE(physics.Raycast(place.position + Vec3(0, 0.3f, 0), {0, -1, 0}, 1,
                                engine::LayerMask(core::TagsLayers::GroundLayers), &hit))
        << place.name << " hangs in the air at " << At(place.position);
    EXPECT_NEAR(hit.point.y, place.position.y, 0.06f) << place.name;
    // Somebody 1.8 m tall fits there, but where one has to crouch.
    if (place.name == "card_tunnel" || place.kind == PlaceKind::GarageTrigger ||
        place.kind == PlaceKind::Restricted)
      continue;
    engine::Found found[4];
    // With its radius of 0.3 the capsule reaches from 0.2 to 1.8 m, which leaves the ground below
    // it out of the overlap.
    Vec3 foot = place.position + Vec3(0, 0.5f, 0), head = place.position + Vec3(0, 1.5f, 0);
    EXPECT_EQ(physics.OverlapCapsule(foot, head, 0.3f, engine::kAllLayers, found), 0)
        << place.name << " is blocked";
  }
}

TEST_F(CityTest, WhoScrapesAlongTheFenceOfARestrictedYardIsNoIntruder) {
  constexpr float kCarsReach = 2.5f;  // metres, over a fence that it runs down or pushes in
  for (const Place* yard : city->FindAll(PlaceKind::Restricted)) {
    const Vec2 middle{yard->position.x, yard->position.z}, near = yard->size + Vec2(40, 40);
    for (const PlacedProp* prop : city->Plan().PropsIn(Area::Around(middle, near))) {
      if (prop->order.kind != "Fence") continue;
      const Vec2 away = Vec2(prop->position.x, prop->position.z) - middle;
      // Distance from the fence to the yard's rectangle, on the axis where it is larger; inside
      // the yard it is negative. In a yard 20 m wide, a fence 13 m from the middle line is 3 m
      // off, which is enough.
      EXPECT_GE(std::max(std::fabs(away.x) - yard->size.x / 2, std::fabs(away.y) - yard->size.y / 2),
                kCarsReach)
          << yard->name << ", " << At(prop->position);
    }
  }
}

TEST_F(CityTest, OneStandsOnWhatOneSees) {
  engine::Physics& physics = Solids();
  const auto ground = engine::MaskOf(core::TagsLayers::LayerIndex(core::TagsLayers::LayerGround));
  int missed = 0, total = 0;
  // The uneven steps make the samples fall on ever different spots between whole metres instead of
  // following the grid of the streets.
  for (float z = -196.3f; z < 200; z += 3.7f) {
    for (float x = -196.7f; x < 200; x += 3.1f) {
      if (!city->IsFree({x, z}, 1)) continue;
      engine::Hit hit;
      ++total;
      ASSERT_TRUE(physics.Raycast({x, 60, z}, {0, -1, 0}, 80, ground, &hit))
          << "a hole at " << x << ", " << z;
      float expected = city->GroundHeight({x, z});
      // Counted rather than asserted, because a small share of misses is allowed; a hole in the
      // ground, though, ends the test at once.
      missed += std::fabs(hit.point.y - expected) > 0.06f;
    }
  }
  // Kerbs are slanted, and the beach is a little coarser than its formula.
  EXPECT_LT(missed, total / 50) << "of " << total;
}

// What one bumps into, seen from above.
struct Footprint {
  // The two directions carry their lengths and must stand at right angles, because Overlap uses
  // them as the axes on which to separate.
  Vec2 middle, along, across;  // half its length and half its width
  float low = 0, high = 0;
};
// Two upright boxes are apart if their heights don't meet, or if their shadows on one of the four
// axes don't. The axes need no length of 1, as both sides of the comparison grow alike. Touching
// counts as apart: half lengths of 1 and 1 at a distance of 2 don't overlap.
bool Overlap(const Footprint& a, const Footprint& b) {
  if (a.low >= b.high || b.low >= a.high) return false;
  for (Vec2 axis : {a.along, a.across, b.along, b.across}) {
    auto reach = [&](const Footprint& f) {
      return std::fabs(Vec2::Dot(f.along, axis)) + std::fabs(Vec2::Dot(f.across, axis));
    };
    if (std::fabs(Vec2::Dot(a.middle - b.middle, axis)) >= reach(a) + reach(b)) return false;
  }
  return true;
}

// Builds the footprints of each prop from its colliders, then compares it with the buildings near
// it and with the props before it.
TEST_F(CityTest, PropsStandInNothingElse) {
  const std::set<std::string> joined = {"Fence",      "Hedge",     "WoodFence", "Balustrade",
                                        "BeachSteps", "ArenaPost", "BossGate"};  // touch on purpose
  struct Thing {
    std::string name;
    std::vector<Footprint> parts;
  };
  ShapeStore shapes;
  // Runs parallel to the plan's props: things[i] belongs to props[i]. So exactly one thing must be
  // added for each prop, even one without colliders.
  std::vector<Thing> things;
  for (const PlacedProp& prop : city->Plan().props) {
    Thing thing{prop.order.kind + " at " + At(prop.position), {}};
    ShapeRef shape = shapes.Get(prop.order);
    for (const PartCollider& c : shape->part.colliders) {
      if (c.kind == PartCollider::Kind::Convex) continue;  // a slope
      Quat turn = Quat::Yaw(prop.yaw) * c.pose.rotation;
      Vec3 at = prop.position + Quat::Yaw(prop.yaw) * (c.pose.position * prop.scale);
      // Each box loses 6 cm, 3 on either side, so that things set edge to edge pass; halving gives
      // the lengths from the middle.
      Vec3 size = (c.size * prop.scale - Vec3(0.06f, 0.06f, 0.06f)) / 2;
      // A capsule is round, so its width serves for its depth too.
      Vec3 x = turn * Vec3(size.x, 0, 0),
           z = turn * Vec3(0, 0, c.kind == PartCollider::Kind::Capsule ? size.x : size.z);
      thing.parts.push_back({{at.x, at.z}, {x.x, x.z}, {z.x, z.z}, at.y - size.y, at.y + size.y});
    }
    for (const PlacedBuilding* near :
         city->Plan().BuildingsTouching(Area::Around({prop.position.x, prop.position.z}, {1, 1}))) {
      const PlacedBuilding& building = *near;
      const std::string& kind = building.order.kind;
      bool isOpen = kind == "Pier" || kind == "Quay" || kind == "RoofHouse" || kind == "SkateRamps" ||
                    kind == "MarketHall";
      // Houses are checked against the prop's middle alone, so one leaning over a wall's line
      // isn't reported.
      if (!isOpen && building.area.Contains({prop.position.x, prop.position.z}))
        ADD_FAILURE() << thing.name << " stands in " << building.name;
    }
    for (const PlacedProp* near :
         city->Plan().PropsIn(Area::Around({prop.position.x, prop.position.z}, {30, 30}))) {
      // Comparing addresses within one vector compares indices. Later props are skipped because
      // their things don't exist yet, and each pair is still checked once.
      if (near >= &prop) continue;
      const Thing& other = things[size_t(near - city->Plan().props.data())];
      bool touches = false;
      for (const Footprint& a : thing.parts) {
        for (const Footprint& b : other.parts) touches |= Overlap(a, b);
      }
      // Both must be of the joining kinds. The other's kind is read back from its label, "Fence at
      // (...)", up to the first space, so a kind with a space in its name would not match.
      if (touches && !(joined.contains(prop.order.kind) &&
                       joined.contains(other.name.substr(0, other.name.find(' '))))) {
        ADD_FAILURE() << thing.name << " stands in " << other.name;
      }
    }
    things.push_back(std::move(thing));
  }
}

TEST_F(CityTest, TheTourHasItsHardPlaces) {
  engine::Physics& physics = Solids();
  auto height = [&](const char* name) { return city->Find(name).position.y; };
  EXPECT_GT(height("tour_roof_edge") - city->GroundHeight({-35, -110}), 6);  // a fall that hurts
  engine::Hit hit;
  const Place& low = city->Find("card_tunnel");
  // The ray goes up from 0.1 m above the floor, hence the 0.1 added to get the full height of the
  // passage.
  ASSERT_TRUE(physics.Raycast(low.position + Vec3(0, 0.1f, 0), {0, 1, 0}, 5, engine::kAllLayers, &hit));
  EXPECT_GT(hit.distance + 0.1f, 1.15f);  // high enough to crouch, too low to stand
  EXPECT_LT(hit.distance + 0.1f, 1.6f);
  // Looks towards -z at chest height. The slope it meets must lean between 47 and 80 degrees from
  // level: steep, but no wall.
  ASSERT_TRUE(physics.Raycast(city->Find("tour_steep").position + Vec3(0, 1.5f, 0), {0, 0, -1}, 6,
                              engine::kAllLayers, &hit));
  EXPECT_GT(Vec3::Angle(hit.normal, {0, 1, 0}), 47);
  EXPECT_LT(Vec3::Angle(hit.normal, {0, 1, 0}), 80);
  const Place& lift = city->Find("roof_lift");
  // At the top of its travel the lift must be level with the roof, or one would stumble getting
  // off.
  EXPECT_NEAR(lift.position.y + lift.travel, height("tour_roof"), 0.05f);
  // The landing at the pier can be climbed from the water.
  ASSERT_TRUE(physics.Raycast({-207, 3, -59}, {0, -1, 0}, 20, engine::kAllLayers, &hit));
  float above = hit.point.y - city->Plan().terrain.Land().seaSurface;
  EXPECT_GT(above, 0.3f);
  EXPECT_LT(above, 1.2f);
}

// Walks from point to point as the player does, and tells where it ended.
Vec3 Walk(Vec3 from, const std::vector<Vec2>& way, float height = 1.8f) {
  engine::Node& node = engine::Node::Create("walker");
  node.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerPlayer);
  // The node sits at the capsule's middle, so half the height is added here and taken off again at
  // the end; the extra 0.1 m keeps it from starting inside the floor.
  node.SetPosition(from + Vec3(0, height / 2 + 0.1f, 0));
  auto& capsule = node.AddComponent<engine::CharacterCapsule>(height);
  for (Vec2 to : way) {
    for (int i = 0; i < 2500; ++i) {
      Vec2 left = to - Vec2(node.Position().x, node.Position().z);
      // The step of 6 cm is shorter than this reach of 15 cm, so the walker can't jump over the
      // point and swing to and fro.
      if (left.Length() < 0.15f) break;
      Vec2 step = left.Normalized() * 0.06f;
      capsule.Move({step.x, 0, step.y});
      // Stands in for gravity: without it the walker would stay at the height it climbed to and
      // float off the edges.
      capsule.Move({0, -0.1f, 0});
    }
  }
  Vec3 end = node.Position() - Vec3(0, height / 2, 0);
  node.Destroy();
  return end;
}

TEST_F(CityTest, ThePlayerCanWalkTheTour) {
  Solids();
  struct Case {
    const char* name;
    Vec3 from;
    std::vector<Vec2> way;
    float height;
    Vec3 end;
  };
  const Vec3 roof = city->Find("tour_roof").position, low = city->Find("tour_low_passage").position,
             lowEnd = city->Find("tour_low_passage_end").position;
  // The same low passage is tried twice: at 1.1 m one reaches its end, at 1.8 m one must stop
  // before it. In the cases named "not", `end` is where the walker gets stuck, not where it wants
  // to go.
  const Case cases[] = {
      {"up a driveway", {-25, 0, 4}, {{-25, 12}}, 1.8f, {-25, 0.15f, 12}},
      {"up a kerb", {-50, 0, 3}, {{-50, 10}}, 1.8f, {-50, 0.15f, 10}},
      {"up the stairs to the roof",
       city->Find("tour_stairs").position,
       {{-23.8f, -129}, {roof.x, roof.z}},
       1.8f,
       roof},
      {"crouching through the low passage", low, {{lowEnd.x, lowEnd.z}}, 1.1f, lowEnd},
      {"not upright through the low passage", low, {{lowEnd.x, lowEnd.z}}, 1.8f, {54, 0.15f, -68.1f}},
      {"not up the steep side of the rock", {70, 0.15f, -63.5f}, {{70, -70}}, 1.8f, {70, 0.15f, -64.6f}},
      {"up the rock from behind", {70, 0.15f, -79}, {{70, -69.5f}}, 1.8f, {70, 4.1f, -69.5f}},
      {"down to the beach and back", {-120, 0.15f, 50}, {{-150, 50}, {-120, 50}}, 1.8f, {-120, 0.15f, 50}},
      {"from home to the pier's end",
       {-50, 0.15f, 10},
       {{-110, 9}, {-116, -50}, {-214, -50}},
       1.8f,
       {-214, 0.15f, -50}},
      {"down to the landing",
       {-200, 0.15f, -50},
       {{-200.5f, -55}, {-200.5f, -59.5f}},
       1.8f,
       {-200.5f, -0.45f, -59.5f}},
      {"through the park", {0, 0.15f, -14}, {{4.5f, -40}, {4.5f, -60}, {0, -86}}, 1.8f, {0, 0.15f, -86}},
      {"into the shops' yard", {61.5f, 0.15f, 10}, {{61.5f, 34}}, 1.8f, {61.5f, 0.15f, 34}},
      {"into the hall below the roof", {-33, 0.15f, -110}, {{-33, -125}}, 1.8f, {-33, 0.15f, -125}},
  };
  for (const Case& c : cases) {
    Vec3 end = Walk(c.from, c.way, c.height);
    // The distance includes height, so stopping below the roof at the right x and z still fails.
    EXPECT_LT(Vec3::Distance(end, c.end), 0.6f) << c.name << " ended at " << At(end);
  }
}

TEST_F(CityTest, WhereverOneGetsInOneGetsOut) {
  Solids();
  const float sea = city->Plan().terrain.Land().seaSurface;
  for (const game::test::Trap& trap :
       game::test::FindTraps({-250, -212, 212, 212}, city->Find("home_exit").position, sea, 0.6f)) {
    // With such long steps the roof of a car looks like a trap.
    if (trap.size < 8 && trap.at.y > city->GroundHeight({trap.at.x, trap.at.z}) + 0.5f) continue;
    ADD_FAILURE() << trap.size << " square metres at " << At(trap.at) << " have no way out; one comes in at "
                  << At(trap.from);
  }
}

TEST_F(CityTest, PeopleCarsAndBoatsFindTheirWay) {
  engine::Navigation& navigation = engine::TheNavigation();
  AddNavigation(engine::Node::Create("Ways"), city, std::make_shared<ShapeStore>());
  struct Case {
    const char* agent;
    Vec3 from, to;
    bool canGo;
  };
  const Vec3 home = city->Find("home_exit").position;
  // Cases that must fail are as telling as the others: a house without a door stays closed to
  // people, and the boat can't get from the water at x = -260 to x = -175.
  const Case cases[] = {
      {"Humanoid", home, city->Find("story_wheel").position, true},
      {"Humanoid", home, city->Find("tour_beach").position, true},
      {"Humanoid", home, city->Find("tour_roof").position, true},
      {"Vehicle", {-97, 0, 200}, {-560, 0, 210}, true},          // over a bridge
      {"Boat", {-330, -0.99f, 150}, {-330, -0.99f, 300}, true},  // and under it
      {"Humanoid", home, city->Find("story_shop_yard").position, true},
      {"Humanoid", home, {-52, 0.15f, 20}, true},   // through its door
      {"Humanoid", home, {147, 0.15f, 29}, false},  // inside a house that has none
      {"Vehicle", {-97, 0, 100}, {97, 0, -98}, true},
      {"Boat", {-260, -0.99f, 100}, {-300, -0.99f, -110}, true},
      {"Boat", {-260, -0.99f, 100}, {-175, -0.99f, 100}, false},
  };
  // Every kind of area but water, to ask whether there is dry ground to walk on near a point.
  const engine::AreaMask dry = ~navigation.MaskOf({"Water"});
  EXPECT_TRUE(navigation.FindNearest(city->Find("tour_beach").position, 0.5f, 0, dry))
      << "the beach is no water";
  EXPECT_FALSE(navigation.FindNearest({-180, -0.99f, 50}, 3, 0, dry));
  EXPECT_FALSE(navigation.FindNearest({-270, 0, 60}, 8, 0, dry)) << "the boat ramp is no shore";
  EXPECT_FALSE(navigation.FindNearest({-133.2f, 0.8f, -44.4f}, 0.3f, 0, dry)) << "people step on a bench";
  for (const Case& c : cases) {
    std::vector<Vec3> corners;
    auto state =
        navigation.FindPath(c.from, c.to, navigation.FindAgentType(c.agent), engine::kAllAreas, corners);
    // A complete path alone isn't enough: the last corner must also lie within 1.5 m of the goal.
    // The state is tested first, so the last corner isn't read when the search fails.
    bool arrived = state == engine::PathState::Complete && Vec3::Distance(corners.back(), c.to) < 1.5f;
    EXPECT_EQ(arrived, c.canGo) << c.agent << " to " << At(c.to)
                                << (corners.empty() ? "" : " ended at " + At(corners.back()));
  }
  // The two starts lie 12 m to either side of z = -50, along which ThePlayerCanWalkTheTour goes
  // out on the pier.
  for (float z : {-62.0f, -38.0f}) {  // from the sand up the stairs, not round by the promenade
    std::vector<Vec3> corners;
    navigation.FindPath({-163, -0.9f, z}, city->Find("story_pier").position,
                        navigation.FindAgentType("Humanoid"), dry, corners);
    float length = 0;
    for (size_t i = 1; i < corners.size(); ++i) length += Vec3::Distance(corners[i - 1], corners[i]);
    ASSERT_FALSE(corners.empty());
    EXPECT_LT(Vec3::Distance(corners.back(), city->Find("story_pier").position), 1);
    EXPECT_LT(length, 40) << "beside the pier at z = " << z;
  }
}

// Follows paths over time with an agent instead of only asking for them. The second goal starts on
// the roof, so the way down is tested too.
TEST_F(CityTest, AWalkerGetsFromHomeUpTheRoofStairsAndOnToTheTerminalsDoor) {
  AddNavigation(engine::Node::Create("Ways"), city, std::make_shared<ShapeStore>());
  engine::Node& walker = engine::Node::Create("walker");
  walker.SetPosition(city->Find("home_exit").position);
  auto& agent = walker.AddComponent<engine::NavAgent>();
  agent.speed = 8;
  engine->Frame(0.1);
  for (const char* name : {"tour_roof", "story_terminal"}) {
    const Vec3 goal = city->Find(name).position;
    ASSERT_TRUE(agent.SetDestination(goal)) << name;
    auto isThere = [&] { return Vec3::Distance(walker.Position(), goal) < 1; };
    // At most 400 simulated seconds for each goal; the loop ends as soon as he is there.
    for (int i = 0; i < 8000 && !isThere(); ++i) engine->Frame(0.05);
    EXPECT_TRUE(isThere()) << "On his way to " << name << " he stands at " << At(walker.Position());
  }
  // The node isn't destroyed, so it is switched off to keep the agent from walking on in later
  // tests.
  walker.SetActive(false);
}

TEST_F(CityTest, ThePiecesFollowThePlayerAndAwaitHimWhereHeIsSent) {
  engine::Node& player = engine::Node::Create("player");
  player.SetPosition(city->Find("home_exit").position);
  engine::Node& node = engine::Node::Create("city");
  auto& view = node.AddComponent<CityView>(city);
  // Steps the engine until the task is done and yields each time, so that other threads get to
  // run. The limit on the rounds turns a task that hangs into a failure.
  auto wait = [](const engine::Task<>& task) {
    for (int i = 0; i < 20000 && !task.IsDone(); ++i) {
      engine->Frame(0.001);
      std::this_thread::yield();
    }
    return task.IsSucceeded();
  };
  ASSERT_TRUE(wait(view.Prepare(player.Position())));
  view.SetFocus(player);
  // Sent to a far room: it is there before he comes, and his old street goes after he has left.
  const Vec3 cell = city->Find("prison_cell").position;
  EXPECT_FALSE(view.IsReadyAt(cell));
  ASSERT_TRUE(wait(view.Prepare(cell)));
  for (int i = 0; i < 20; ++i) engine->Frame(0.02);
  EXPECT_TRUE(view.IsReadyAt(cell));
  // Preparing the cell must not take the ground from under the player, who is still in his old
  // street.
  EXPECT_TRUE(view.IsReadyAt(player.Position()));
  Vec3 old = player.Position();
  player.SetPosition(cell);
  // Four seconds for the view to notice that its focus has moved and to drop what is far behind.
  for (int i = 0; i < 200; ++i) engine->Frame(0.02);
  EXPECT_TRUE(view.IsReadyAt(cell));
  EXPECT_FALSE(view.IsReadyAt(old));
  // A racer far away has ground along his route for as long as he holds it.
  const Vec3 route[] = {{700, 0, -200}, {700, 0, -700}}, between(703, 0, -450);
  SolidsHold hold = view.Solids().HoldAlong(route, 15);
  ASSERT_TRUE(wait(hold.Ready()));
  EXPECT_TRUE(view.Solids().IsSolidAt(between));
  EXPECT_FALSE(view.Solids().IsSolidAt({900, 0, -450}));
  // Assigning an empty hold gives the old one back, and its ground must be gone without another
  // frame.
  hold = {};
  EXPECT_FALSE(view.Solids().IsSolidAt(between));
  node.Destroy();
  player.Destroy();
  engine->Frame(0.02);
}

// Placement draws from seeded generators, so building twice must give equal results. This fails
// when something depends on time, addresses or the order of threads.
TEST_F(CityTest, TheSameDescriptionGivesTheSameCity) {
  std::shared_ptr<const City> again = City::Make(engine::TheContent());
  ASSERT_EQ(again->Plan().props.size(), city->Plan().props.size());
  for (size_t i = 0; i < again->Plan().props.size(); ++i) {
    ASSERT_EQ(again->Plan().props[i].position, city->Plan().props[i].position);
    ASSERT_EQ(again->Plan().props[i].order.variant, city->Plan().props[i].order.variant);
  }
  for (Area area : {Area{0, 0, 100, 100}, Area{-200, -100, -100, 0}}) {
    Mesh a = MakeGround(city->Plan(), area, 0), b = MakeGround(again->Plan(), area, 0);
    ASSERT_EQ(a.indices, b.indices);
    // Compares bytes, so even a difference in rounding shows.
    ASSERT_EQ(memcmp(a.vertices.data(), b.vertices.data(), a.vertices.size() * sizeof(engine::Vertex)), 0);
  }
  ShapeStore shapes;
  EXPECT_EQ(MakeLight(*city, shapes, {0, 0, 100, 100}, {}).pixels,
            MakeLight(*again, shapes, {0, 0, 100, 100}, {}).pixels);
}

// They turn about a point 12 m from the middle along both streets, and run straight on from there.
TEST_F(CityTest, TheTracksOfWheelsMeetWhereARoadBends) {
  int bends = 0;
  for (const Junction& j : city->Plan().streets.Junctions()) {
    // Two arms that don't lie opposite each other; a straight passage with two arms is no bend.
    const bool isBend = j.Count() == 2 && j.arms != (kEast | kWest) && j.arms != (kNorth | kSouth);
    if (!isBend) continue;
    ++bends;
    float reach[2] = {};
    for (const engine::Vertex& v : MakeGround(city->Plan(), Area::Around(j.at, {60, 60}), 0).vertices) {
      if (engine::Surface(v.surface) != engine::Surface::Asphalt || std::fabs(v.uv.x) < 900) continue;
      // A bend has one arm on each axis, so the sign turns the offset to count outwards along that
      // arm, and the maximum is how far the curve's vertices reach.
      reach[0] = std::max(reach[0], (v.position.x - j.at.x) * (j.arms & kEast ? 1 : -1));
      reach[1] = std::max(reach[1], (v.position.z - j.at.y) * (j.arms & kNorth ? 1 : -1));
    }
    EXPECT_FLOAT_EQ(reach[0], 12) << At({j.at.x, 0, j.at.y});
    EXPECT_FLOAT_EQ(reach[1], 12) << At({j.at.x, 0, j.at.y});
  }
  // Without this the test would pass in a city that has no bends at all.
  EXPECT_GT(bends, 0);
}

TEST_F(CityTest, ABrokenLampLeavesItsPavementDark) {
  const Area cell{0, 0, 100, 100};
  std::vector<const PlacedProp*> props = city->Plan().PropsIn(cell);
  // Takes the first lamp found. The cell must hold at least one, as the result is used without
  // comparing it with the end.
  const PlacedProp* lamp =
      *std::ranges::find(props, "StreetLamp", [](auto* prop) { return prop->order.kind; });
  ShapeStore shapes;
  auto redAtLamp = [&](const BrokenProps& broken) {
    engine::LightTile tile = MakeLight(*city, shapes, cell, broken);
    // The lamp's place in texels of the whole world, less the tile's own corner, gives the texel
    // within the tile. A pixel has four values, of which the first is read.
    int x = int(lamp->position.x / tile.kTexel) - tile.x, z = int(lamp->position.z / tile.kTexel) - tile.z;
    return tile.pixels[size_t(z * tile.size + x) * 4];
  };
  // Other lights may still reach the spot, so it needn't be black: if it was 90, it must now be
  // under 60.
  EXPECT_LT(redAtLamp({lamp}), redAtLamp({}) * 2 / 3);
}

TEST_F(CityTest, EveryDistrictHasThingsThatBreak) {
  ShapeStore shapes;
  for (const DistrictData& district : city->Plan().districts) {
    // A prop breaks when its shape names something that it breaks as.
    auto breaks = [&](const PlacedProp* prop) { return !shapes.Get(prop->order)->part.breaksAs.empty(); };
    EXPECT_GE(std::ranges::count_if(city->Plan().PropsIn(district.area), breaks), 5) << district.name;
  }
  EXPECT_FALSE(shapes.Get(PropOrder{.kind = "Swings"})->part.breaksAs.empty())
      << "a car would be wedged in it";
}

// The plan collects its problems and is still built, so one run can tell of several mistakes.
TEST_F(CityTest, MistakesNameTheirPlace) {
  CityPart part;
  part.streets = {{.name = "Lost Lane", .from = {0, 0}, .to = {0, 100}},
                  {.name = "Slant", .from = {0, 0}, .to = {50, 80}}};
  part.buildings.push_back({.name = "folly", .kind = "Folly", .at = {10, 10}});
  part.places = {{.name = "twin", .kind = PlaceKind::Door, .at = {0, 0}},
                 {.name = "twin", .kind = PlaceKind::Lift, .at = {0, 0}}};
  // Uses the real city's land but none of its parts, so the problems come from the part made here.
  CityPlan plan(city->Plan().terrain.Land(), {&part});
  std::string all;
  for (const std::string& problem : plan.problems) all += problem + "\n";
  for (const char* expected :
       {"Lost Lane", "Slant", "\"folly\": there is no kind \"Folly\"", "two places are called \"twin\""}) {
    EXPECT_NE(all.find(expected), std::string::npos) << expected << " is not in\n" << all;
  }
}

}  // namespace
}  // namespace world
