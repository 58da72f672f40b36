/*
 * Turns the places of a city plan into nodes that spawners can work with, and adds parked vehicles
 * at some of the free kerb bays. The constructor makes one container per spawner kind, then
 * resolves what stands at a place and has a builder put a group node into the matching container.
 * Below that node come the waypoints and then the spots, which carry the unit data and their
 * behaviours. Nothing is spawned here: the result is a tree of nodes and components. Kerb bays are
 * drawn from a generator seeded by position, so they come out the same for the same city.
 */
#include "game/npc/spawning/groups/city_groups.h"

#include <fmt/core.h>

#include <algorithm>
#include <map>

#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/groups/unit_behaviours.h"
#include "game/npc/spawning/rest_height.h"
#include "game/npc/units/unit_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/markers/world_id_binder.h"
#include "game/scene/objects/scene_part.h"
#include "game/world/city/city.h"

namespace npc {

using engine::Node;
using engine::Quat;
using engine::Vec2;
using engine::Vec3;
using world::Place;
using world::PlaceKind;

namespace {

// The kinds of place that hold a group, and what stands there when the place doesn't say.
const std::map<PlaceKind, std::string> kUsual = {{PlaceKind::ParkedVehicles, "car"},
                                                 {PlaceKind::GarageSpawn, "garage"},
                                                 {PlaceKind::Cashier, "seller"},
                                                 {PlaceKind::StandingPeople, "people"}};
// Both distances are measured to the middle of the bay.
constexpr float kRoomForPlaces = 7, kRoomForDriveways = 4;  // m that a car at the kerb keeps free
constexpr float kWaypointReach = 0.6f;                      // m

// Known by the id of its place.
class PlaceIdBinder : public scene::WorldIdBinder {
 public:
  // `worldId` points into this same component, so the id lives as long as the component does, and
  // a copy would still point at the first one.
  explicit PlaceIdBinder(int id) {
    _own.id = id;
    worldId = &_own;
  }

 private:
  core::WorldId _own;
};

// A place may also name a unit: then `plain` becomes the kind that has nothing but that.
const GroupKind& KindOf(const Place& place, GroupKind& plain) {
  // `at` throws for a kind of place that is not in `kUsual`, so callers filter by that table
  // first. A group wins over a unit of the same name.
  const std::string& name = place.what.empty() ? kUsual.at(place.kind) : place.what;
  if (auto* kind = engine::TheContent().Find<GroupKind>("groups/" + name)) return *kind;
  auto* unit = engine::TheContent().Find<core::UnitSettings>("units/" + name);
  if (!unit) {
    throw engine::ContentError(
        fmt::format(R"(The place "{0}" names neither "groups/{1}" nor "units/{1}".)", place.name, name));
  }
  // The returned reference may be to `plain`, which therefore has to outlive its use by the
  // caller.
  plain.spawner = place.kind == PlaceKind::ParkedVehicles ? SpawnerKind::Vehicles : SpawnerKind::People;
  plain.units = {unit};
  return plain;
}

// Builds the node tree of one group. It keeps references to the place and the kind, so it must not
// outlive them; here it is a temporary used for one call.
class GroupBuilder {
 public:
  GroupBuilder(const world::City& city, const Place& place, const GroupKind& kind, Node& container)
      : _city(city), _place(place), _kind(kind), _node(Node::Create(place.name, &container)) {}

  void Build() {
    // The pose comes first, because Add uses this node to turn offsets into world positions.
    _node.SetPose(_place.position, Quat::Yaw(_place.yaw));
    core::WorldId* id = _node.AddComponent<PlaceIdBinder>(_place.id).worldId;
    if (_kind.spawner == SpawnerKind::Garages) {
      auto& garage = _node.AddComponent<GarageSpawnGroup>();
      garage.garageId = id;
      garage.settings = _kind.settings;
    } else {
      _node.AddComponent<UniversalSpawnGroup>().settings = _kind.settings;
    }
    // Waypoints go before the spots, since AddSpot takes both its offset and its walk from
    // `_route`.
    for (Vec2 point : _kind.route) _route.emplace_back(Add("Waypoint", point));
    const size_t count = _kind.units.empty() ? 0 : size_t(_place.count);  // what it names may be missing
    for (size_t i = 0; i < count; ++i) AddSpot(i);
    // Switched off last, once the whole group stands below the node.
    if (_kind.waitsForActivation) _node.SetActive(false);
  }

 private:
  // So far to the right of the place and ahead of it, and as high above the ground as the place is.
  Node& Add(const char* name, Vec2 offset, float yaw = 0, float height = 0) {
    auto groundAt = [&](Vec3 point) { return _city.GroundHeight({point.x, point.z}); };
    // The height follows the ground: with the place 2 m above ground at 10 m and ground at 11 m
    // under the point, 12 becomes 13. Over water there is no such correction and the level of the
    // place is kept.
    Vec3 position = _node.ToWorld({offset.x, height, offset.y});
    if (!_city.IsWater({position.x, position.z}))
      position.y += groundAt(position) - groundAt(_place.position);
    Node& node = Node::Create(name, &_node);
    node.SetPose(position, Quat::Yaw(_place.yaw + yaw));
    return node;
  }

  void AddSpot(size_t index) {
    // Units repeat in turn: two units on five spots give 0, 1, 0, 1, 0. Build adds no spots when
    // the list is empty, which keeps this modulo from dividing by zero.
    core::UnitSettings* unit = _kind.units[index % _kind.units.size()];
    // In a row, spot 0 lies on the place itself; with a step of (0, -6.5), spot 2 lies 13 m behind
    // it. A route or a circle replaces this offset, and a route wins over a circle.
    Vec2 offset = (_place.size == Vec2() ? _kind.step : _place.size) * float(index);
    float yaw = 0;
    if (!_route.empty()) {
      offset = _kind.route[index % _route.size()];
    } else if (_kind.circle > 0) {
      // Of four spots, number 1 is turned by 90 degrees. It is moved backwards along its own view
      // by the radius, and so looks at the middle.
      yaw = 360 * float(index) / float(_place.count);
      Vec3 outwards = -Quat::Yaw(yaw).Forward() * _kind.circle;
      offset = {outwards.x, outwards.z};
    }
    // Raised by the rest height of its unit; Fill in the observer later corrects for a unit of
    // another kind.
    Node& spot = Add("Spot", offset, yaw, RestHeightOf(unit));
    auto& data = spot.AddComponent<UnitData>(unit);

    if (!_kind.emotes.empty()) {
      auto& emote = spot.AddComponent<EmotionLoopBehaviour>();
      emote.unitData = data;
      emote.emotionId = _kind.emotes[index % _kind.emotes.size()];
    }
    if (!_route.empty()) {
      auto& walk = spot.AddComponent<WanderTypeBehaviour>();
      walk.unitData = data;
      walk.waypoints = _route;
      walk.waypointsType = _kind.routeOrder;
      walk.stoppingDistance = kWaypointReach;
      if (_kind.routeOrder == WaypointType::Loop) {
        // With four waypoints, spot 1 gets the order 1, 2, 3, 0 and so starts with the point it
        // stands on.
        std::ranges::rotate(walk.waypoints, walk.waypoints.begin() + long(index % _route.size()));
      }
    }
  }

  const world::City& _city;
  const Place& _place;
  const GroupKind& _kind;
  Node& _node;
  std::vector<engine::Ref<Node>> _route;
};

// A place with a row of spots needs more room, since the row may run on from it: a count of 3 adds
// two bay lengths to the 7 m. A driveway 6 m wide keeps 3 + 4 = 7 m free.
bool IsBayFree(const world::CityPlan& plan, Vec2 at) {
  auto blocksPlace = [&](const Place& place) {
    float row = kUsual.contains(place.kind) ? float(place.count - 1) * world::Streets::Bays::kLength : 0;
    return Vec2::Distance({place.position.x, place.position.z}, at) < kRoomForPlaces + row;
  };
  auto blocksDriveway = [&](const world::DrivewayData& driveway) {
    return Vec2::Distance(driveway.at, at) < driveway.width / 2 + kRoomForDriveways;
  };
  return std::ranges::none_of(plan.places, blocksPlace) &&
         std::ranges::none_of(plan.driveways, blocksDriveway);
}

// One bay between two junctions, the same on every visit.
std::optional<Place> PlaceAtKerb(const world::City& city, const world::Stretch& stretch) {
  using Bays = world::Streets::Bays;
  const world::Streets& streets = city.Plan().streets;
  const Vec2 from = streets.Junctions()[size_t(stretch.from)].at,
             to = streets.Junctions()[size_t(stretch.to)].at;
  const Vec2 way = (to - from).Normalized(), middle = (from + to) / 2;
  const Bays bays = streets.BaysOf(stretch);
  // Seeded from the middle of the stretch in whole metres: (100.7, 20.3) gives 100 * 7919 + 20 =
  // 791920. The order of the draws below matters too, as changing it would move the parked
  // vehicles.
  engine::Rng random(uint64_t(int64_t(middle.x) * 7919 + int64_t(middle.y)));

  const Vec2 heading = random.Chance(0.5f) ? way : -way;  // with the traffic of its side
  // The half puts the point in the middle of a bay: bay 3 lies 3.5 lengths after the first. The
  // second term shifts it to the right of the heading, as (0, 1) gives (1, 0).
  const Vec2 at = from + way * (bays.first + (float(random.Range(0, bays.count)) + 0.5f) * Bays::kLength) +
                  Vec2(heading.y, -heading.x) * Bays::kMiddle;
  const world::DistrictData* district = city.DistrictAt(at);
  // The district sets the share of stretches that get a vehicle, and a bay too close to a place or
  // driveway is given up without trying another.
  if (bays.count == 0 || !district || !random.Chance(district->parkedCars) || !IsBayFree(city.Plan(), at)) {
    return std::nullopt;
  }
  return Place{.name = fmt::format("kerb {:.0f} {:.0f}", middle.x, middle.y),
               .kind = PlaceKind::ParkedVehicles,
               .position = {at.x, city.GroundHeight(at), at.y},
               .yaw = YawOf(heading)};
}

// Makes the parent node, builds the groups below it and binds the result to the game.
const scene::ScenePart part("SpawnGroups", [](scene::SceneBuild& build) {
  build.game.Bind(CityGroups(build.city, build.Add("SpawnGroups")));
});

}  // namespace

CityGroups::CityGroups(const world::City& city, Node& parent) {
  // The index is the value of the enum, which Container relies on, so the array must have as many
  // entries as SpawnerKind.
  for (size_t i = 0; i < _containers.size(); ++i)
    _containers[i] = Node::Create(engine::NameOf(SpawnerKind(i)), &parent);

  auto addGroup = [&](const Place& place) {
    // Fresh for each place, and alive until Build has returned, as `kind` may refer to it.
    GroupKind plain;
    const GroupKind& kind = KindOf(place, plain);
    GroupBuilder(city, place, kind, Container(kind.spawner)).Build();
  };
  for (const Place& place : city.Plan().places) {
    if (kUsual.contains(place.kind)) addGroup(place);
  }
  for (const world::Stretch& stretch : city.Plan().streets.Stretches()) {
    if (std::optional<Place> bay = PlaceAtKerb(city, stretch)) addGroup(*bay);
  }
}

}  // namespace npc
