/*
 * Gathers the one CityLand and all CityParts from the content and makes an unchanging City of
 * them, either at once or on a worker thread. The constructor works out the plan, then the road
 * graph from the plan's streets, then the areas that are off limits. All later questions are
 * answered from these three without changing them, which is what lets several threads ask at the
 * same time. Places are handed out as references and pointers into the plan, so they last only as
 * long as the City.
 */
#include "game/world/city/city.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/engine.h"

namespace world {

namespace {

struct Description {
  const CityLand* land = nullptr;
  std::vector<const CityPart*> parts;
};

// Collects pointers only, so the content must keep its assets for as long as the City is being
// made from them.
Description Read(engine::Content& content) {
  Description description;
  auto lands = content.FindAll<CityLand>();
  if (lands.size() != 1) throw engine::ContentError("The content needs exactly one CityLand.");
  description.land = lands[0];
  for (CityPart* part : content.FindAll<CityPart>()) description.parts.push_back(part);
  return description;
}

// For whoever has misspelt a place.
std::string WhereNamed(const std::string& place) {
  std::string where;
  const std::filesystem::path folder = engine::TheContent().Folder();
  std::error_code error;
  // With the error code, a folder that cannot be opened gives an empty search instead of an
  // exception that would hide the real message.
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, error)) {
    if (entry.path().extension() != ".json") continue;
    std::ifstream file(entry.path());
    int number = 0;
    for (std::string line; std::getline(file, line);) {
      ++number;
      // The quotes are part of the search, so "home" does not match a line that names "home_exit".
      if (line.find('"' + place + '"') != std::string::npos)
        where += fmt::format(", which {} names in line {}", entry.path().lexically_relative(folder).string(),
                             number);
    }
  }
  return where;
}

}  // namespace

std::shared_ptr<const City> City::Make(engine::Content& content) {
  Description description = Read(content);
  return std::make_shared<City>(*description.land, description.parts);
}

engine::Task<std::shared_ptr<const City>> City::Load(Progress progress) {
  Description description = Read(engine::TheContent());
  if (progress) progress(0.2f);
  // The content is read before this, on the calling thread; the worker gets its own copy of the
  // description and does only the costly construction.
  auto work = engine::OnWorker(
      [description] { return std::make_shared<City>(*description.land, description.parts); });
  std::shared_ptr<const City> city = co_await work;
  if (progress) progress(1);
  co_return city;
}

// _roads is built from _plan, so _plan has to stay declared before it. Problems in the plan are
// only logged, and the city is made all the same.
City::City(const LandData& land, const std::vector<const CityPart*>& parts)
    : _plan(land, parts), _roads(_plan.streets, _plan.roads) {
  for (const std::string& problem : _plan.problems) engine::log::Warning("[City] {}", problem);
  constexpr float kTooNear = 6;  // metres: whoever breaks the fence drives in
  for (PlaceKind kind : {PlaceKind::Restricted, PlaceKind::GuardedZone}) {
    for (const Place* place : FindAll(kind))
      _offLimits.push_back(Area::Around({place->position.x, place->position.z}, place->size).Grown(kTooNear));
  }
}

const Place& City::Find(const std::string& name) const {
  for (const Place& place : _plan.places) {
    if (place.name == name) return place;
  }
  // The content folder is searched only on this failing path, so its cost does not matter to a
  // lookup that succeeds.
  throw engine::KeyNotFound("The city has no place \"" + name + "\"" + WhereNamed(name) + ".");
}

std::vector<const Place*> City::FindAll(PlaceKind kind) const {
  std::vector<const Place*> found;
  for (const Place& place : _plan.places) {
    if (place.kind == kind) found.push_back(&place);
  }
  return found;
}

const Place* City::Nearest(PlaceKind kind, Vec3 to) const {
  const Place* best = nullptr;
  for (const Place& place : _plan.places) {
    if (place.kind != kind) continue;
    // On a tie the earlier place stays, because only a smaller distance replaces it. Height counts
    // in the distance.
    if (!best || Vec3::Distance(place.position, to) < Vec3::Distance(best->position, to)) best = &place;
  }
  return best;
}

engine::Task<std::vector<Vec3>> City::FindRoadPath(Vec3 from, Vec3 to, const RoadRules& rules) const {
  // The worker holds the City through its own shared pointer, and copies of the points and rules,
  // so the caller may let go of all of them. The City must be owned by a shared_ptr, or
  // shared_from_this throws.
  return engine::OnWorker([=, city = shared_from_this()] { return city->Roads().FindPath(from, to, rules); });
}

Cover City::CoverAt(Vec2 p) const {
  if (StreetAt(p)) return Cover::Asphalt;
  // Goes from the last cover to the first, so the later of two overlapping ones wins. The test
  // comes before the decrement: three covers give 2, 1, 0, and an empty list gives none.
  for (size_t i = _plan.covers.size(); i-- > 0;) {
    if (_plan.covers[i].area.Contains(p)) return _plan.covers[i].cover;
  }
  for (const Block& block : _plan.blocks) {
    if (block.area.Contains(p)) return block.data.ground;
  }
  // Outside streets, covers and blocks, level ground counts as pavement, and only the rest asks
  // the terrain.
  return _plan.IsLevel(p) ? Cover::Pavement : _plan.terrain.CoverAt(p);
}

bool City::IsOffLimits(Vec2 p) const {
  return std::ranges::any_of(_offLimits, [p](const Area& area) { return area.Contains(p); });
}

bool City::IsFree(Vec2 p, float radius) const {
  constexpr float propSize = 0.8f;  // metres
  // A wider area that only gathers candidates; the distance tests below decide. The prop's size is
  // added so that one whose edge reaches into the radius is not missed.
  const Area around = Area::Around(p, {}).Grown(radius + propSize);
  auto isHouse = [&](const PlacedBuilding* building) { return building->area.DistanceTo(p) < radius; };
  auto isProp = [&](const PlacedProp* prop) {
    return Area::Around({prop->position.x, prop->position.z}, {propSize, propSize}).DistanceTo(p) < radius;
  };
  // Water is tested at the point alone, not across the radius.
  return !IsWater(p) && std::ranges::none_of(_plan.BuildingsTouching(around), isHouse) &&
         std::ranges::none_of(_plan.PropsIn(around), isProp);
}

}  // namespace world
