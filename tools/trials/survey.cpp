// Long checks of the whole map, for those who build it:
//   survey ways     can somebody walk from the road to every place, and does a walker really get to the Terminal?
//   survey traps    places without a way out, district by district
//   survey drive    a driver follows all main roads, the pass and the bridges by touches
//   survey lines    from wherever one may stand or park, is there a line to somewhere, does it begin at his feet, and
//                   can he walk along it?
//   survey things   past everything that stands beside the pavements, is there room for him where the line leads?
//   survey fly      a pilot flies round the island by touches: is there always ground below, and does memory grow?

#include <fmt/core.h>

#include <map>

#include "engine/app/application.h"
#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/nav/nav_agent.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/physics/static_set.h"
#include "engine/scene/scene.h"
#include "engine/testing/game_run.h"
#include "engine/testing/test_engine.h"
#include "game/core/base/tags_layers.h"
#include "game/map/routes/navigation_path_builder.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/traffic/path_settings.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/driver.h"
#include "game/testing/street_watch.h"
#include "game/testing/traps.h"
#include "game/testing/vehicles/pilot.h"
#include "game/world/city/pieces/city_view.h"
#include "game/world/streaming/world_explorer.h"
#include "game/world/world_module.h"

namespace {

using namespace world;

// Kinds of places that nobody has to reach by walking; a place of such a kind is left out of the
// check.
bool IsOnFoot(const Place& place) {
  constexpr PlaceKind aloft[] = {
      PlaceKind::BedCamera,      PlaceKind::BedWindow, PlaceKind::PresentationCamera, PlaceKind::Ambience,
      PlaceKind::ParkedVehicles, PlaceKind::LookOut,   PlaceKind::Restricted,         PlaceKind::Bed};
  // The rooms at sea lie west of x = -1000, apart from the island, and no road leads there.
  bool isRoomAtSea = place.position.x < -1000;
  bool needsALift = place.what == "tower" || place.name == "chest_park";
  return !isRoomAtSea && !needsALift && !std::ranges::count(aloft, place.kind);
}

// The game with nobody in the way.
struct QuietGame {
  // A type of its own, so that the streets are emptied as soon as the game runs and before the
  // walker below is made. Members are built in the order in which they stand, so the walker must
  // stay after the run.
  struct Run : engine::test::GameRun {
    Run() { game::test::KeepStreetsEmpty(); }
  } run;
  game::test::Walker walker{run};
};

int TellWays() {
  engine::test::TestEngine engine;
  std::shared_ptr<const City> city = City::Make(engine::TheContent());
  const Vec3 home = city->Find("home_exit").position;
  engine::Task<> ready = engine::Node::Create("City").AddComponent<CityView>(city).Prepare(home);
  // Paths are asked for only after the city around the home has been prepared.
  engine.RunUntil([&] { return ready.IsDone(); });
  engine::Navigation& navigation = engine::TheNavigation();
  // All areas except water, so that a way through the sea doesn't count as a way on foot.
  const engine::AreaMask dry = ~navigation.MaskOf({"Water"});
  int problems = 0;
  for (const Place& place : city->Plan().places) {
    std::vector<Vec3> path;
    Vec3 street = city->Roads().nodes[size_t(city->Roads().Nearest(place.position, true))].position;
    if (!IsOnFoot(place)) continue;
    navigation.FindNearest(place.position, 250, 0, dry);  // brings the tiles that a long way round may need
    navigation.FindPath(street, place.position, 0, dry, path);
    // The path may end early, at the nearest point that can be reached. Within 2 m of the place is
    // near enough.
    if (!path.empty() && Vec3::Distance(path.back(), place.position) < 2) continue;
    // Without any path, the way ends where it would have begun, at the street.
    Vec3 end = path.empty() ? street : path.back();
    fmt::print("the way from the road to {} ends at {:.1f} {:.1f} {:.1f}\n", place.name, end.x, end.y, end.z);
    ++problems;
  }

  engine::Node& node = engine::Node::Create("Walker");
  node.SetPosition(home);
  auto& agent = node.AddComponent<engine::NavAgent>();
  agent.areaMask = dry;
  // One walker goes to both, so the second walk begins wherever the first one ended.
  for (const char* name : {"door_terminal", "tour_roof"}) {
    Vec3 goal = city->Find(name).position;
    // If no destination can be set, the wait is skipped and it counts as not reached. A walk may
    // take 900 seconds.
    bool arrives = agent.SetDestination(goal) &&
                   engine.RunUntil([&] { return Vec3::Distance(node.Position(), goal) < 1; }, 900);
    fmt::print("the walker {} {}, at {:.0f} {:.0f}\n", arrives ? "reached" : "did not reach", name,
               node.Position().x, node.Position().z);
    problems += !arrives;
  }
  return problems;
}

// The city with all that stands in it, but without the game.
struct WholeCity {
  // When this body runs, the engine and the city already exist, as members are made in the order
  // of their declaration. The engine has to stay first: the city is made from its content, and it
  // must outlive the cells.
  WholeCity() {
    ShapeStore shapes;
    CellGrid grid(city->Bounds());
    // The solids of all cells are shown at once, where the game has only those near the player. So
    // rays and capsules find something wherever they are sent.
    for (size_t i = 0; i < grid.Count(); ++i)
      cells.emplace_back(MakeSolids(*city, shapes, grid.AreaOf(i))).colliders->Show();
  }
  engine::test::TestEngine engine;
  std::shared_ptr<const City> city = City::Make(engine::TheContent());
  std::vector<CellSolids> cells;
};

// Floors, roofs and stairs, one above the other, on which somebody can stand with his back to a wall.
std::vector<Vec3> FindFloors(Vec2 at, float sea) {
  constexpr float kTop = 60, kRadius = 0.35f, kWaist = 0.98f;  // m
  std::vector<Vec3> floors;
  engine::Hit hit;
  // Looks down from 60 m and goes on 5 cm below each hit, so that the next floor underneath is
  // found too. The ray gets shorter with its start and ends at the sea, where the loop stops.
  for (Vec3 from(at.x, kTop, at.y);
       engine::ThePhysics().Raycast(from, {0, -1, 0}, from.y - sea, engine::kAllLayers, &hit);
       from = hit.point - Vec3::Up() * 0.05f) {
    const Vec3 waist = hit.point + Vec3::Up() * kWaist;
    engine::Found found[1];
    // The capsule reaches from 0.38 to 1.83 m above the floor. Its lower end stays clear of the
    // floor itself and of low steps. Room for one finding is enough, since a single one already
    // means that he can't stand there.
    const bool isFree =
        engine::ThePhysics().OverlapCapsule(waist - Vec3::Up() * 0.25f, waist + Vec3::Up() * 0.5f, kRadius,
                                            engine::kAllLayers, found) == 0;
    // Slopes of up to about 45 degrees count as floors. What is kept is the height of his waist,
    // 0.98 m above the floor, and the callers compare that with the ground.
    if (isFree && hit.normal.y > 0.7f) floors.push_back(waist);
  }
  return floors;
}

std::optional<Vec3> FindGoal(const City& city, Vec3 from, engine::Rng& random) {
  constexpr float kNearest = 60, kFarthest = 350;  // m
  const auto& nodes = city.Roads().nodes;
  // Tries road nodes at random until one is between 60 and 350 m away. Somebody far from all roads
  // finds none in 200 attempts and gets nothing.
  for (int attempt = 0; attempt < 200; ++attempt) {
    const Vec3 goal = nodes[size_t(random.Range(0, int(nodes.size())))].position;
    const float distance = Vec3::Distance(goal, from);
    if (distance > kNearest && distance < kFarthest) return goal;
  }
  return {};
}

// Where somebody who walks along a line would run into a wall. Out of a closed yard he has to jump.
std::optional<Vec3> FindWall(const std::vector<Vec3>& line, const npc::PathHandler& paths) {
  constexpr float kRadius = 0.15f, kEnds = 3;  // m
  // The ground is left out, or each slope and kerb would count as a wall.
  const engine::LayerMask solid = ~engine::MaskOf(LayerOf(PartLayer::Ground));
  std::vector<Vec3> way;
  // Where no walker gets within 3 m of the end, nothing is reported: a line that has to lead out
  // of such a place may cross a wall.
  if (!paths.IsReachableByPedestrian(line.front(), line.back(), way, kEnds) ||
      Vec3::Distance(way.back(), line.back()) > kEnds) {
    return {};
  }
  for (const Vec3& point : line) {
    // The first and last 3 m are skipped, because he may stand against a wall himself and the goal
    // may be close to one.
    if (std::min(Vec3::Distance(point, line.front()), Vec3::Distance(point, line.back())) < kEnds) continue;
    engine::Found found[1];
    // Touches what is between 0.45 and 1.45 m above the line. Only its points are tested, not the
    // stretches between them.
    if (engine::ThePhysics().OverlapCapsule(point + Vec3::Up() * 0.6f, point + Vec3::Up() * 1.3f, kRadius,
                                            solid, found) > 0) {
      return point;
    }
  }
  return {};
}

int TellLines() {
  constexpr int kPlaces = 3000;
  constexpr float kAside = 3, kAsideOnARoof = 150, kHigh = 2;  // m: how far beside him the line may begin
  WholeCity world;
  const City& city = *world.city;
  engine::Task<> ready = engine::Node::Create("City")
                             .AddComponent<CityView>(world.city)
                             .Prepare(city.Find("home_exit").position);
  world.engine.RunUntil([&] { return ready.IsDone(); });
  npc::PathHandler paths(city, *engine::TheContent().Find<npc::PathSettings>("settings/paths"));
  paths.Init();
  map::NavigationPathBuilder builder(paths, {}, [&](Vec2 at) { return city.GroundHeight(at); });
  // With a fixed seed each run tries the same places, so two runs can be compared.
  engine::Rng random(1);
  int problems = 0, lines = 0;
  for (int i = 0; i < kPlaces; ++i) {
    const auto& districts = city.Plan().districts;
    // The district is drawn first and then a point in it, so a small district gets about as many
    // places as a large one.
    const Area& area = districts[size_t(random.Range(0, int(districts.size())))].area;
    Vec2 at(random.Range(area.x0, area.x1), random.Range(area.z0, area.z1));
    // Every other one pushes against the next wall.
    const Vec2 way = random.InsideCircle().Normalized();
    engine::Hit wall;
    const Vec3 eyes(at.x, city.GroundHeight(at) + 1, at.y);
    // The ray leaves 1 m above the ground and looks up to 30 m ahead. He is put 0.4 m before what
    // it hits, which leaves just enough room for the 0.35 m radius in FindFloors; if he is met by
    // a slanting wall, that function drops the place.
    if (i % 2 && engine::ThePhysics().Raycast(eyes, {way.x, 0, way.y}, 30, engine::kAllLayers, &wall))
      at = Vec2(wall.point.x, wall.point.z) - way * 0.4f;
    for (Vec3 from : FindFloors(at, city.Plan().terrain.Land().seaSurface)) {
      const std::optional<Vec3> goal = FindGoal(city, from, random);
      if (!goal) continue;  // a room at sea
      for (bool isDriver : {false, true}) {
        // A car can't be up there. The height is that of the waist, so a floor about 1 m above the
        // ground is already too high.
        if (isDriver && from.y > city.GroundHeight(at) + kHigh) continue;
        std::optional<std::vector<Vec3>> line;
        // The line comes through a callback, perhaps only after some frames. The optional stays
        // empty until then, which tells "not yet" from "found nothing".
        builder.Build(from, *goal, isDriver, true, [&](std::vector<Vec3> found) { line = std::move(found); });
        world.engine.RunUntil([&] { return line.has_value(); });
        ++lines;
        // Walls are looked for only on foot and near the ground; from a roof the line begins
        // somewhere below him anyway.
        const bool isWalk = !isDriver && line && !line->empty() && from.y < city.GroundHeight(at) + kHigh;
        if (auto wall = isWalk ? FindWall(*line, paths) : std::nullopt) {
          ++problems;
          fmt::print(
              "on foot from {:.1f} {:.1f} {:.1f} to {:.0f} {:.0f}: through a wall at {:.1f} {:.1f} {:.1f}\n",
              from.x, from.y, from.z, goal->x, goal->z, wall->x, wall->y, wall->z);
        }
        // The huge number stands for a missing line, also for one with a single point, and fails
        // both limits below.
        const float aside = line && line->size() > 1 ? (line->front() - from).Flat().Length() : 1e9f;
        // Near the ground the line has to begin within 3 m of him. From a roof 150 m are allowed,
        // since the way down may be far off.
        if (aside < (from.y < city.GroundHeight(at) + kHigh ? kAside : kAsideOnARoof)) continue;
        ++problems;
        fmt::print("{} at {:.1f} {:.1f} {:.1f} to {:.0f} {:.0f}: {}\n", isDriver ? "driving" : "on foot",
                   from.x, from.y, from.z, goal->x, goal->z,
                   aside < 1e9f ? fmt::format("the line begins {:.0f} m aside", aside) : "there is no line");
      }
    }
  }
  fmt::print("{} lines\n", lines);
  return problems;
}

// How wide he is, less what he gives way sideways.
bool HasRoomAt(Vec3 point, Vec3 along, engine::Found& wall) {
  constexpr float kRadius = 0.34f, kAside = 0.3f, kStep = 0.1f;  // m
  // What the player collides with and what belongs to the world, less the ground he walks on.
  const engine::LayerMask solid =
      engine::ThePhysics().CollidingLayers(core::TagsLayers::LayerIndex(core::TagsLayers::LayerPlayer)) &
      engine::LayerMask(core::TagsLayers::WorldLayers & ~core::TagsLayers::GetGroundLayers());
  // Expects a flat direction of length 1: ahead along z gives right along x.
  const Vec3 right(along.z, 0, -along.x);
  // Tries the middle first and then further out on both sides, in steps of 0.1 m. The first free
  // place is enough. If there is none, the wall holds what the last test met, and the caller uses
  // it to recognise doors.
  for (float aside = 0; aside <= kAside; aside += kStep) {
    for (float side : {-aside, aside}) {
      const Vec3 feet = point + right * side;
      if (engine::ThePhysics().OverlapCapsule(feet + Vec3::Up() * 0.6f, feet + Vec3::Up() * 1.3f, kRadius,
                                              solid, {&wall, 1}) == 0)
        return true;
    }
  }
  return false;
}

struct Thing {
  std::string name;
  Vec3 place;
  float reach = 0;  // m from its middle
};

// What stands at a kerb, on a pavement or before the houses, by where it stands.
std::vector<Thing> ThingsAtTheStreets(const City& city) {
  std::vector<Thing> things;
  const Streets& streets = city.Plan().streets;
  auto add = [&](const std::string& name, Vec3 place, Vec3 size) {
    constexpr float kBefore = 3;  // m beyond the pavement
    const Vec2 at(place.x, place.z);
    // What stands at a spot that already counts as street here is left out.
    if (streets.Find(at)) return;
    // The spot itself and four points 3 m around it: one of them on a street, pavement included,
    // makes the thing count.
    for (Vec2 aside : {Vec2(), Vec2(kBefore, 0), Vec2(-kBefore, 0), Vec2(0, kBefore), Vec2(0, -kBefore)}) {
      if (streets.Find(at + aside, true))
        return things.push_back({name, {at.x, city.GroundHeight(at), at.y}, size.Flat().Length() / 2});
    }
  };
  // First what stands in the scene as nodes, then below what the city's plan lists as props.
  for (auto& root : engine::TheScenes().Active().Roots()) {
    for (auto* box : root->GetBelow<engine::BoxCollider>(true)) {
      const engine::Node& node = box->GetNode();
      // Triggers stop nobody, and what belongs to a rigid body can be pushed or drives away.
      if (box->IsTrigger() || node.GetInParents<engine::RigidBody>()) continue;
      std::string name = node.name;
      // Puts the names of the parents before its own, without the topmost: a box "post" in "gate"
      // under the root becomes "gate/post".
      for (const engine::Node* parent = node.Parent(); parent && parent->Parent(); parent = parent->Parent())
        name = parent->name + "/" + name;
      add(name, node.ToWorld(box->Center()), box->Size() * node.Scale());
    }
  }
  ShapeStore shapes;
  for (const PlacedProp& prop : city.Plan().props) {
    const ShapeRef shape = shapes.Get(prop.order);
    // A prop with a mass isn't fixed, like the bodies skipped above.
    if (shape->part.mass > 0) continue;
    // Only simple shapes are taken, not meshes with indices, and nothing that serves as ground.
    // The position is turned and scaled with the prop.
    for (const PartCollider& c : shape->part.colliders) {
      if (c.indices.empty() && c.layer != PartLayer::Ground)
        add(prop.order.kind, prop.position + Quat::Yaw(prop.yaw) * c.pose.position * prop.scale,
            c.size * prop.scale);
    }
  }
  // Sorted by squares of 60 m, so that neighbours come one after another and the player has to be
  // moved less often. The floor keeps the squares equal across zero: -10 falls into -1, not 0.
  std::ranges::sort(things, {}, [](const Thing& thing) {
    return std::pair(int(std::floor(thing.place.x / 60)), int(std::floor(thing.place.z / 60)));
  });
  return things;
}

// Where he would stick beside it.
std::optional<Vec3> FindTightSpot(const std::vector<Vec3>& line, const Thing& thing) {
  constexpr float kStep = 0.2f, kBeside = 2, kEnds = 1;  // m
  for (size_t i = 1; i < line.size(); ++i) {
    const Vec3 stretch = line[i] - line[i - 1];
    // Goes on by 0.2 m at a time: on a stretch of 10 m the share grows by 0.02. For a stretch
    // shorter than a step it grows by 1, so it is tested once and nothing is divided by zero.
    for (float share = 0; share < 1; share += kStep / std::max(stretch.Length(), kStep)) {
      const Vec3 point = line[i - 1] + stretch * share;
      engine::Found wall;
      // The cheap tests come first, and the physics is asked only within 2 m of the thing's edge
      // and more than 1 m from both ends of the line.
      if ((point - thing.place).Flat().Length() > thing.reach + kBeside ||
          std::min(Vec3::Distance(point, line.front()), Vec3::Distance(point, line.back())) < kEnds ||
          HasRoomAt(point, stretch.Flat().Normalized(), wall))
        continue;
      // Something under a NavObstacle is taken for a door, which will open, so the search goes on
      // behind it.
      const bool isDoor = wall.node && wall.node->GetInParents<engine::NavObstacle>();
      if (!isDoor) return point;
    }
  }
  return {};
}

// From before it to behind it, through its middle and past its sides.
std::vector<std::pair<Vec3, Vec3>> WaysPast(const Thing& thing) {
  std::vector<std::pair<Vec3, Vec3>> ways;
  // Two lengths, four directions and three tracks make 24 ways. A thing with a reach of 1 m is
  // passed from 3.5 m before it to 3.5 m behind it and again from 25 m, through its middle and 1.5
  // m to each side.
  for (float metres : {thing.reach + 2.5f, 25.0f}) {
    for (float yaw : {0.0f, 90.0f, 180.0f, 270.0f}) {
      const Vec3 along = Quat::Yaw(yaw).Forward() * metres;
      for (float side : {0.0f, thing.reach + 0.5f, -thing.reach - 0.5f}) {
        const Vec3 beside = thing.place + Quat::Yaw(yaw).Right() * side;
        ways.emplace_back(beside - along, beside + along);
      }
    }
  }
  return ways;
}

int TellThings() {
  constexpr double kAllIsThere = 15;              // s: some of it comes after the start
  constexpr float kLoaded = 45, kOffTheWays = 2;  // m
  QuietGame game;
  const City& city = game.walker.City();
  auto& paths = *scene::GamePlayHandler::Instance->Find<npc::PathHandler>();
  map::NavigationPathBuilder builder(paths, {});
  game.run.Seconds(kAllIsThere);
  int problems = 0, lines = 0;
  // So far away that the first thing makes him move.
  Vec3 stands(1e9f, 0, 0);
  for (const Thing& thing : ThingsAtTheStreets(city)) {
    // Colliders are there only around the player, so he follows the things: when one is more than
    // 45 m from where he was last put, he goes to the road node next to it and gets half a second
    // for the surroundings to load.
    if (Vec3::Distance(stands, thing.place) > kLoaded) {
      stands = thing.place;
      game.walker.PutAt(city.Roads().nodes[size_t(city.Roads().Nearest(stands, false))].position, 0);
      game.run.Seconds(0.5);
    }
    for (auto [from, to] : WaysPast(thing)) {
      // Both ends are moved onto the pedestrians' ways, and the line is built from there. A way
      // with an end that is more than 2 m off them is skipped.
      if (!paths.GetNearestPedestrianPosition(from, from, kOffTheWays) ||
          !paths.GetNearestPedestrianPosition(to, to, kOffTheWays))
        continue;
      std::optional<std::vector<Vec3>> line;
      builder.Build(from, to, false, true, [&](std::vector<Vec3> found) { line = std::move(found); });
      // A line that hasn't come after five seconds is passed over here; whether there is one at
      // all is for TellLines to find out.
      game.run.engine.RunUntil([&] { return line.has_value(); }, 5);
      ++lines;
      const std::optional<Vec3> spot = line ? FindTightSpot(*line, thing) : std::nullopt;
      if (!spot) continue;
      ++problems;
      fmt::print(
          "{} at {:.1f} {:.1f}: no room at {:.1f} {:.1f} on the way from {:.1f} {:.1f} to {:.1f} {:.1f}\n",
          thing.name, thing.place.x, thing.place.z, spot->x, spot->z, from.x, from.z, to.x, to.z);
      // One tight spot is enough for a thing, so it counts as one problem, whatever the number of
      // ways that fail.
      break;
    }
  }
  fmt::print("{} lines\n", lines);
  return problems;
}

// The finder knows nothing of sliding, nor of crossing a slope at an angle: these are only suspects.
std::vector<game::test::Trap> FindSuspects() {
  const WholeCity world;
  const City& city = *world.city;
  std::vector<game::test::Trap> suspects;
  for (const DistrictData& district : city.Plan().districts) {
    Vec3 road = city.Roads().nodes[size_t(city.Roads().Nearest(MiddleOf(district.area), true))].position;
    // Grown by 12 m, so that a trap on the border between two districts isn't cut in half.
    Area area = district.area.Grown(12);
    area.z1 = std::max(area.z1, road.z + 12);  // the airport has no street of its own
    std::ranges::copy(game::test::FindTraps(area, road, city.Plan().terrain.Land().seaSurface, 0.8f),
                      std::back_inserter(suspects));
  }
  return suspects;
}

// The player is put into each, and tries to get well away from it in eight directions.
int TellTraps() {
  constexpr float kAway = 15;  // metres
  // Comes before the game, because the search has an engine of its own, which is gone when the
  // function returns.
  std::vector<game::test::Trap> suspects = FindSuspects();
  QuietGame game;
  int problems = 0;
  for (const game::test::Trap& trap : suspects) {
    int ways = 0;
    for (float yaw = 0; yaw < 360; yaw += 45) {
      game.walker.PutAt(trap.at, yaw);
      Vec3 goal = trap.at + Quat::Yaw(yaw) * Vec3(0, 0, kAway);
      // Each walk starts from the trap again, whatever the one before has reached, and adds 1 if
      // he arrives.
      ways += game.walker.WalkTo({goal.x, goal.z}, 8, 1.5f);
    }
    fmt::print("{:.1f} m2 at {:.1f} {:.1f} {:.1f}: he walks out in {} of 8 directions\n", trap.size,
               trap.at.x, trap.at.y, trap.at.z, ways);
    // A single direction that leads out is enough; only a place with none is a problem.
    problems += ways == 0;
  }
  return problems;
}

// Rides along in the car.
struct Passenger : engine::Component {
  explicit Passenger(const City& city) : city(city) {}
  void OnUpdate() override {
    Vec3 at = GetNode().Position();
    metres += last ? Vec3::Distance(at, *last) : 0;
    // Has to be set before the checks below, as Tell prints this position.
    last = at;
    if (at.y < city.GroundHeight({at.x, at.z}) - 0.5f) Tell("is under the ground");
    // No brake is as hard as a wall.
    float now = GetNode().Require<engine::RigidBody>().Velocity().Flat().Length();
    // Compares the flat speed with that of the frame before: a loss of more than 2 m/s at once
    // counts as a collision.
    if (std::exchange(speed, now) - now > 2) Tell("has run into something");
  }
  void Tell(const char* what) {
    // Only the first 29 are printed, but all are counted.
    if (++problems < 30) fmt::print("the car {} at {:.0f} {:.1f} {:.0f}\n", what, last->x, last->y, last->z);
  }
  const City& city;
  std::optional<Vec3> last;
  float metres = 0, speed = 0;
  int problems = 0;
};

std::vector<Vec2> LaneAlong(const std::vector<Vec3>& way) {
  std::vector<Vec2> lane;
  for (size_t i = 1; i < way.size(); ++i) {
    Vec3 ahead = (way[i] - way[i - 1]).Normalized();
    // Two metres to the right of the way, seen in the direction of travel: going along +z, the
    // lane lies at +x. The first point has nothing before it to give a direction and is dropped.
    lane.push_back(Vec2(way[i].x, way[i].z) + Vec2(ahead.z, -ahead.x) * 2);
  }
  return lane;
}

int Drive() {
  // The corners of one round that takes in every main road from end to end.
  const Vec2 round[] = {{-100, 300},  {-100, -1000}, {700, -1000}, {700, -1200},  {1100, -1200}, {1100, -200},
                        {-100, -200}, {-100, -700},  {1100, -700}, {1100, -1200}, {700, -1200},  {700, -200},
                        {600, -200},  {600, 300},    {-100, 300},  {-100, 200},   {100, 200},    {100, 300},
                        {200, 300},   {200, -1000},  {600, -1000}, {600, -1300},  {400, -1300},  {400, 300}};
  QuietGame game;
  game::test::Driver driver(game.run, game.walker);
  const City& city = game.walker.City();
  game.walker.PutAt({-105, 0, 285}, 90);
  engine::Node& car = driver.Park("units/marlin", {-102, 0, 285}, 180);
  driver.PutBeside(car);
  if (!driver.GetIn(car)) return fmt::print("{}\n", driver.Where()), 1;
  // Added once he is in, so getting in isn't counted as part of the drive.
  const auto& passenger = car.AddComponent<Passenger>(city);
  auto follows = [&](const std::string& name, const std::vector<Vec3>& way) {
    bool arrives = driver.Follow(LaneAlong(way), 70, 1500);
    fmt::print("{}: {}, {:.1f} km so far\n", name, arrives ? "driven" : driver.Where(),
               passenger.metres / 1000);
    return arrives;
  };
  // Keeps to ways with the road tag, so that no leg takes a short cut over other kinds.
  auto roadTo = [&](Vec3 from, Vec3 to) { return city.Roads().FindPath(from, to, {.tags = 1u << kRoadTag}); };

  std::vector<Vec3> way{car.Position()};
  for (Vec2 corner : std::span(round).subspan(1)) {
    std::vector<Vec3> leg = roadTo(way.back(), {corner.x, 0, corner.y});
    // A leg begins where the one before it ended, so its first point is left out.
    way.insert(way.end(), leg.begin() + 1, leg.end());
  }
  // The next road begins where he is now, so after a failure the rest would say nothing, and the
  // check ends here.
  if (!follows("Main roads", way)) return 1;
  for (const FreeRoad& road : city.Plan().roads.All()) {
    way = roadTo(driver.Position(), road.At(0).at);
    // Starts one spacing along, since the path to the road already ends at its beginning.
    for (float along = RoadGraph::kSpacing; along < road.Length(); along += RoadGraph::kSpacing)
      way.push_back(road.At(along).at);
    if (road.Name().ends_with("Bridge")) {  // it ends in a loop of streets, on which he turns
      const Vec3 end = road.At(road.Length()).at;
      // The last 10 m give the direction in which the bridge ends.
      const Quat heading = Quat::LookRotation((end - road.At(road.Length() - 10).at).Flat());
      // Corners in the direction of the bridge, +z being straight on: 25 m to the right, 50 m
      // ahead, across to the left, and back to the end, ready for the way home.
      for (Vec3 corner :
           {Vec3(), Vec3(25, 0, 0), Vec3(25, 0, 50), Vec3(-25, 0, 50), Vec3(-25, 0, 0), Vec3()}) {
        std::vector<Vec3> leg = roadTo(way.back(), end + heading * corner);
        way.insert(way.end(), leg.begin() + 1, leg.end());
      }
    }
    if (!follows(road.Name(), way)) return 1;
  }

  auto cells = [] {
    return scene::GamePlayHandler::Instance->WorldModule->GetExplorer().LoadedCells().Items().size();
  };
  // Compared with the number after the pause, to show whether loading and unloading goes on there.
  size_t before = cells();
  game.run.Tap("Pause");
  game.run.Seconds(5);
  fmt::print("{} cells were loaded, {} after five seconds in the pause menu\n", before, cells());
  // Each thing the passenger told is a problem, and more than 200 cells still loaded after the
  // pause make one more.
  return passenger.problems + (cells() > 200);
}

// Taken from the bytes that the application reports as allocated, in units of 2^20.
double ResidentMegabytes() { return double(engine::TheApplication().Memory().allocated) / (1 << 20); }

// Flies along, and looks down in every frame.
struct Navigator : engine::Component {
  void OnUpdate() override {
    ++frames;
    // The ray starts 1 m above the plane, so that ground right under the wheels is met as well,
    // and reaches 300 m down. Only ground counts, not a roof.
    holes += !engine::ThePhysics().Raycast(GetNode().Position() + Vec3::Up(), -Vec3::Up(), 300,
                                           engine::MaskOf(LayerOf(PartLayer::Ground)));
    // Memory is read only in every fiftieth frame, so a short peak in between can be missed.
    if (frames % 50 == 0) mostMemory = std::max(mostMemory, ResidentMegabytes());
  }
  int frames = 0, holes = 0;
  double mostMemory = 0;
};

int Fly() {
  constexpr double kMostGrowth = 100;  // MB
  // From the beach: Harbour, Terminal, the east coast, the Cape, and down where he began.
  const std::vector<Vec3> course = {{-170, 40, 450},  {-320, 60, 400},  {-260, 80, -200},  {-200, 90, -1000},
                                    {150, 90, -1150}, {900, 90, -1130}, {1280, 100, -900}, {1280, 110, 300},
                                    {900, 110, 470},  {-100, 60, 420},  {-300, 40, 100},   {-146, 30, 60},
                                    {-146, 22, 160}};
  QuietGame game;
  game::test::Driver driver(game.run, game.walker);
  game::test::Pilot pilot(game.run, driver);
  // Read when the game is already up, so the growth is that of the flight and not of the start.
  const double atStart = ResidentMegabytes();
  game.walker.PutAt({-138, 0.2f, 264}, 0);
  engine::Node& plane = driver.Park("units/pelican", {-146, 0.1f, 264}, 0);
  game.run.Seconds(1);
  driver.PutBeside(plane);
  // Added before he gets in, so taking off and landing are watched too.
  const auto& navigator = plane.AddComponent<Navigator>();
  // Each part is tried only if the one before has succeeded.
  bool arrives = driver.GetIn(plane) && pilot.Follow(course, 110, 600) && pilot.Land({-146, 0, 280});
  fmt::print("{}\n{} of {} frames without ground below; memory {:.0f} MB at the start, {:.0f} at most\n",
             arrives ? "flown and landed" : pilot.Where(), navigator.holes, navigator.frames, atStart,
             navigator.mostMemory);
  // One for a flight that fails, one for each frame without ground, and one if memory grew by more
  // than 100 MB.
  return !arrives + navigator.holes + (navigator.mostMemory - atStart > kMostGrowth);
}

}  // namespace

int main(int count, char** arguments) {
  std::string what = count > 1 ? arguments[1] : "";
  const std::map<std::string, int (*)()> checks = {{"ways", TellWays},   {"traps", TellTraps},
                                                   {"lines", TellLines}, {"things", TellThings},
                                                   {"drive", Drive},     {"fly", Fly}};
  if (!checks.contains(what)) return fmt::print("survey ways | traps | lines | things | drive | fly\n"), 2;
  // The number of problems is printed but not returned as it is: the program ends with 0 for none,
  // 1 for some and 2 for a wrong word.
  int problems = checks.at(what)();
  fmt::print("{} problems\n", problems);
  return problems > 0;
}
