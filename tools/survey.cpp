// Long checks of the whole map, for those who build it:
//   survey ways     can somebody walk from the road to every place, and does a walker really get to the Terminal?
//   survey traps    places without a way out, district by district
//   survey drive    a driver follows the pass and the bridges by touches, and the streets between them

#include <fmt/core.h>

#include "engine/nav/nav_agent.h"
#include "engine/physics/static_set.h"
#include "engine/testing/game_run.h"
#include "engine/testing/test_engine.h"
#include "game/testing/driver.h"
#include "game/testing/traps.h"
#include "game/world/city/pieces/city_view.h"

namespace {

using namespace world;

// Sorts out the places that no walk from the road is expected to reach: the kinds listed here,
// those whose `what` is "tower", and those with x below -1000. A place at x = -1200 is skipped
// whatever its kind, so a place on land must not lie that far out.
bool IsOnFoot(const Place& place) {
  constexpr PlaceKind aloft[] = {
      PlaceKind::BedCamera,      PlaceKind::BedWindow, PlaceKind::PresentationCamera, PlaceKind::Ambience,
      PlaceKind::ParkedVehicles, PlaceKind::LookOut,   PlaceKind::Restricted};
  bool isRoomAtSea = place.position.x < -1000;
  return !isRoomAtSea && place.what != "tower" && !std::ranges::count(aloft, place.kind);
}

// Returns the number of failures. Routes are first only computed, from the nearest road node to
// each place on foot; then an agent really walks to two goals under the same area mask.
int TellWays(engine::test::TestEngine& engine, std::shared_ptr<const City> city) {
  const Vec3 home = city->Find("home_exit").position;
  engine::Task<> ready = engine::Node::Create("City").AddComponent<CityView>(city).Prepare(home);
  engine.RunUntil([&] { return ready.IsDone(); });
  engine::Navigation& navigation = engine::TheNavigation();
  // Every area but water, so a route that would have to swim counts as missing.
  const engine::AreaMask dry = ~navigation.MaskOf({"Water"});
  int problems = 0;
  for (const Place& place : city->Plan().places) {
    std::vector<Vec3> path;
    Vec3 street = city->Roads().nodes[size_t(city->Roads().Nearest(place.position, true))].position;
    if (!IsOnFoot(place)) continue;
    // The result is dropped, as the call is made for its side effect; it has to come before
    // FindPath.
    navigation.FindNearest(place.position, 250, 0, dry);  // brings the tiles that a long way round may need
    navigation.FindPath(street, place.position, 0, dry, path);
    // A path that isn't empty may still stop short, so its end is measured too: 1.5 from the place
    // passes, 3 is reported.
    if (!path.empty() && Vec3::Distance(path.back(), place.position) < 2) continue;
    Vec3 end = path.empty() ? street : path.back();
    fmt::print("the way from the road to {} ends at {:.1f} {:.1f} {:.1f}\n", place.name, end.x, end.y, end.z);
    ++problems;
  }

  engine::Node& node = engine::Node::Create("Walker");
  node.SetPosition(home);
  auto& agent = node.AddComponent<engine::NavAgent>();
  agent.areaMask = dry;
  // The second walk starts where the first one ended, even if that was short of its goal.
  for (const char* name : {"door_terminal", "tour_roof"}) {
    Vec3 goal = city->Find(name).position;
    bool arrives = agent.SetDestination(goal) &&
                   engine.RunUntil([&] { return Vec3::Distance(node.Position(), goal) < 1; }, 900);
    fmt::print("the walker {} {}, at {:.0f} {:.0f}\n", arrives ? "reached" : "did not reach", name,
               node.Position().x, node.Position().z);
    problems += !arrives;
  }
  return problems;
}

// Puts up the solids of all grid cells at once, since a district's search may cross cell borders,
// and returns the number of traps found.
int TellTraps(const City& city) {
  // Declared before the cells, so that it is destroyed after them.
  ShapeStore shapes;
  CellGrid grid(city.Bounds());
  std::vector<CellSolids> cells;
  for (size_t i = 0; i < grid.Count(); ++i)
    cells.emplace_back(MakeSolids(city, shapes, grid.AreaOf(i))).colliders->Show();
  int problems = 0;
  for (const DistrictData& district : city.Plan().districts) {
    Vec3 road = city.Roads().nodes[size_t(city.Roads().Nearest(MiddleOf(district.area), true))].position;
    Area area = district.area.Grown(12);
    // With z1 at 100 and the road at z = 130 the area is stretched to 142; with the road at z = 50
    // it stays as it is.
    area.z1 = std::max(area.z1, road.z + 12);  // the airport has no street of its own
    for (const game::test::Trap& trap :
         game::test::FindTraps(area, road, city.Plan().terrain.Land().seaSurface, 0.8f)) {
      fmt::print("{}: {:.1f} m2 at {:.1f} {:.1f} {:.1f}\n", district.name, trap.size, trap.at.x, trap.at.y,
                 trap.at.z);
      ++problems;
    }
  }
  return problems;
}

// Returns an exit code, not a number of problems. It ends at the first road that fails, because
// the route to each road begins where the car stands after the one before.
int Drive() {
  engine::test::GameRun game;
  game::test::Walker walker(game);
  game::test::Driver driver(game, walker);
  const City& city = walker.City();
  if (!driver.GetIn(driver.Park("units/marlin", {-35, 0, -2.5f}, 90)))
    return fmt::print("{}\n", driver.Where()), 1;
  for (const FreeRoad& road : city.Plan().roads.All()) {
    std::vector<Vec3> way = city.Roads().FindPath(driver.Position(), road.At(0).at, {.tags = 1u << kRoadTag});
    // The route already ends at the road's start, so points are added from one spacing on. With a
    // spacing of 10, a road of length 35 would add 10, 20 and 30, but not its very end.
    for (float along = RoadGraph::kSpacing; along < road.Length(); along += RoadGraph::kSpacing)
      way.push_back(road.At(along).at);
    std::vector<Vec2> lane;
    for (size_t i = 1; i < way.size(); ++i) {
      Vec3 ahead = (way[i] - way[i - 1]).Normalized();
      // Moves each point 2 to the right of the direction of travel: heading along +z, (0, 1),
      // shifts it by (2, 0). The first point has none before it to give a direction, and is left
      // out.
      lane.push_back(Vec2(way[i].x, way[i].z) + Vec2(ahead.z, -ahead.x) * 2);
    }
    bool arrives = driver.Follow(lane, 70, 600);
    fmt::print("{}: {}\n", road.Name(), arrives ? "driven" : driver.Where());
    if (!arrives) return 1;
  }
  return 0;
}

}  // namespace

int main(int count, char** arguments) {
  std::string what = count > 1 ? arguments[1] : "";
  // Handled before the engine below is made, because Drive sets up a GameRun of its own.
  if (what == "drive") return Drive();
  if (what != "ways" && what != "traps") return fmt::print("survey ways | traps | drive\n"), 2;
  engine::test::TestEngine engine;
  std::shared_ptr<const City> city = City::Make(engine::TheContent());
  int problems = what == "ways" ? TellWays(engine, city) : TellTraps(*city);
  fmt::print("{} problems\n", problems);
  return problems > 0;
}
