#include "game/world/city/city.h"

#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/engine.h"

namespace world {

namespace {

constexpr float kObstacleCell = 20;

struct Description {
  const CityLand* land = nullptr;
  std::vector<const CityPart*> parts;
};

Description Read(engine::Content& content) {
  Description description;
  auto lands = content.FindAll<CityLand>();
  if (lands.size() != 1) throw engine::ContentError("The content needs exactly one CityLand.");
  description.land = lands[0];
  for (CityPart* part : content.FindAll<CityPart>()) description.parts.push_back(part);
  return description;
}

}  // namespace

std::shared_ptr<const City> City::Make(engine::Content& content) {
  Description description = Read(content);
  return std::make_shared<City>(*description.land, description.parts);
}

engine::Task<std::shared_ptr<const City>> City::Load(Progress progress) {
  Description description = Read(engine::TheContent());
  if (progress) progress(0.2f);
  auto work = engine::OnWorker(
      [description] { return std::make_shared<City>(*description.land, description.parts); });
  std::shared_ptr<const City> city = co_await work;
  if (progress) progress(1);
  co_return city;
}

City::City(const LandData& land, const std::vector<const CityPart*>& parts)
    : _plan(land, parts), _roads(_plan.streets, _plan.terrain) {
  for (const std::string& problem : _plan.problems) engine::log::Warning("[City] {}", problem);
  _columns = int(Bounds().Width() / kObstacleCell) + 1;
  _obstacles.resize(size_t(_columns) * size_t(Bounds().Depth() / kObstacleCell + 1));
  auto add = [&](Area area) {
    Obstacle obstacle{area.Center(), {area.Width() / 2, area.Depth() / 2}};
    for (float z = area.z0; z < area.z1 + kObstacleCell; z += kObstacleCell) {
      for (float x = area.x0; x < area.x1 + kObstacleCell; x += kObstacleCell) {
        auto& cell = _obstacles[CellOf({std::min(x, area.x1), std::min(z, area.z1)})];
        if (cell.empty() || cell.back().at.x != obstacle.at.x || cell.back().at.y != obstacle.at.y)
          cell.push_back(obstacle);
      }
    }
  };
  for (const PlacedBuilding& building : _plan.buildings) add(building.area);
  for (const PlacedProp& prop : _plan.props)
    add(Area::Around({prop.position.x, prop.position.z}, {0.8f, 0.8f}));
}

size_t City::CellOf(Vec2 p) const {
  int x = engine::Clamp(int((p.x - Bounds().x0) / kObstacleCell), 0, _columns - 1);
  int z = engine::Clamp(int((p.y - Bounds().z0) / kObstacleCell), 0, int(_obstacles.size()) / _columns - 1);
  return size_t(z * _columns + x);
}

const Place& City::Find(const std::string& name) const {
  for (const Place& place : _plan.places) {
    if (place.name == name) return place;
  }
  throw engine::KeyNotFound("The city has no place \"" + name + "\".");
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
    if (!best || Vec3::Distance(place.position, to) < Vec3::Distance(best->position, to)) best = &place;
  }
  return best;
}

engine::Task<std::vector<Vec3>> City::FindRoadPath(Vec3 from, Vec3 to, const RoadRules& rules) const {
  return engine::OnWorker([=, city = shared_from_this()] { return city->Roads().FindPath(from, to, rules); });
}

const DistrictData* City::DistrictAt(Vec2 p) const {
  for (const DistrictData& district : _plan.districts) {
    if (district.area.Contains(p)) return &district;
  }
  return nullptr;
}

bool City::IsFree(Vec2 p, float radius) const {
  if (IsWater(p)) return false;
  for (float z = -1; z <= 1; ++z) {
    for (float x = -1; x <= 1; ++x) {
      for (const Obstacle& obstacle : _obstacles[CellOf(p + Vec2(x, z) * radius)]) {
        Vec2 off(std::max(std::fabs(p.x - obstacle.at.x) - obstacle.half.x, 0.0f),
                 std::max(std::fabs(p.y - obstacle.at.y) - obstacle.half.y, 0.0f));
        if (off.SqrLength() < radius * radius) return false;
      }
    }
  }
  return true;
}

}  // namespace world
