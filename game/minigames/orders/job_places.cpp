/*
 * Builds, when the scene is made, the nodes to which orders lead. Collect walks the city's marked
 * places, picks a name for each by its district, and lets Add create a child node with a
 * DestinationPlace. A job destination yields two nodes with one address, in the lane and at the
 * kerb, so equal indices in the two lists belong together.
 */
#include "game/minigames/orders/job_places.h"

#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "game/map/targets/destination_place.h"
#include "game/scene/objects/scene_part.h"
#include "game/world/city/city.h"

ENGINE_ASSET(minigames::JobPlaceNames);

namespace minigames {

namespace {

using engine::Vec2;
using engine::Vec3;

bool HasRoom(const world::City& city, Vec2 at) {
  constexpr float kRoom = 3;  // metres, from side to side
  return city.Plan().PropsIn(world::Area::Around(at, {kRoom, kRoom})).empty();
}

// On the same side of the street, a step behind the kerb, and not beside a lamp or a bin.
Vec3 KerbBeside(const world::City& city, const world::Place& place) {
  constexpr float kStep = 0.9f, kRoadside = 5, kFarthest = 8;  // metres
  // Away from any street this stands: 5 metres to the right of the place, as its yaw faces.
  Vec2 lane = OnMap(place.position),
       kerb = OnMap(place.position + engine::Quat::Yaw(place.yaw).Right() * kRoadside);
  if (const world::Street* street = city.StreetAt(lane)) {
    Vec2 middle = street->alongX ? Vec2(lane.x, street->line) : Vec2(street->line, lane.y);
    kerb = middle + (lane - middle).Normalized() * (street->halfWidth + kStep);
    const Vec2 given = kerb, along = street->alongX ? Vec2(1, 0) : Vec2(0, 1);
    // Tries half a metre forward, half a metre back, then one metre each way, up to 8. The
    // backward spot is taken unchecked and tested by the loop condition; if none is free, the last
    // one, 8 metres back, stays.
    for (float shift = 0.5f; shift <= kFarthest && !HasRoom(city, kerb); shift += 0.5f) {
      kerb = HasRoom(city, given + along * shift) ? given + along * shift : given - along * shift;
    }
  }
  // The map's y is the world's z.
  return {kerb.x, city.GroundHeight(kerb), kerb.y};
}

const scene::ScenePart part("JobPlaces", [](scene::SceneBuild& build) {
  auto& names = engine::TheContent().Require<JobPlaceNames>("jobs/place_names");
  build.Add("JobPlaces").AddComponent<JobPlaces>().Collect(build.city, names);
});

}  // namespace

void DistrictNames::Fields(engine::Archive& a) { a("region", region)("titles", titles); }

void JobPlaceNames::Fields(engine::Archive& a) {
  a("districts", districts)("elsewhere", elsewhere)("hospital", hospital);
}

void JobPlaces::Collect(const world::City& city, const JobPlaceNames& names) {
  auto districtOf = [&](const world::Place& place) -> const DistrictNames& {
    const world::DistrictData* district = city.DistrictAt(OnMap(place.position));
    auto found = district ? names.districts.find(district->name) : names.districts.end();
    return found == names.districts.end() ? names.elsewhere : found->second;
  };
  auto name = [this](core::WordIDs title, const DistrictNames& district) -> const core::PlaceSettings& {
    // The places are given pointers to these settings. A deque leaves its elements where they are
    // when it grows at the end; a vector would move them.
    core::PlaceSettings& settings = _settings.emplace_back();
    settings.title = title, settings.region = district.region;
    return settings;
  };

  // Counts by the address of the entry, so districts without names of their own share the count of
  // `elsewhere`.
  std::map<const DistrictNames*, size_t> given;
  for (const world::Place* place : city.FindAll(world::PlaceKind::JobDestination)) {
    const DistrictNames& district = districtOf(*place);
    size_t turn = given[&district]++;
    const auto& titles = district.titles;
    // With three titles the destinations of a district get 0, 1, 2, 0 and so on. Without titles
    // the region's name serves, which also avoids a modulo by zero.
    const auto& address = name(titles.empty() ? district.region : titles[turn % titles.size()], district);
    inTheLane.push_back(Add(place->name, place->position, address));
    onThePavement.push_back(Add(place->name + " kerb", KerbBeside(city, *place), address));
  }
  for (const world::Place* place : city.FindAll(world::PlaceKind::HospitalDropOff)) {
    hospitals.push_back(Add(place->name, place->position, name(names.hospital, districtOf(*place))));
  }
}

OrderDestination JobPlaces::Add(const std::string& name, Vec3 position, const core::PlaceSettings& settings) {
  engine::Node& node = engine::Node::Create(name, &GetNode());
  node.SetPosition(position);
  return {node, node.AddComponent<map::DestinationPlace>(&settings).GetSettings()};
}

}  // namespace minigames
