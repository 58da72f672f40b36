#pragma once
// The city, ready to be asked about and to be put into a scene piece by piece. Nothing changes after it is made, so
// worker threads may read it.
//
//   std::shared_ptr<const City> city = co_await City::Load([](float percent) { ... });
//   const Place& home = city->Find("home_exit");

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/async/task.h"
#include "game/world/city/city_plan.h"
#include "game/world/city/road_graph.h"

namespace engine {
class Content;
}

namespace world {

class City : public std::enable_shared_from_this<City> {
 public:
  using Progress = std::function<void(float)>;  // 0 to 1
  // Reads the description and works it out on a worker thread. Throws ContentError when there is no city.
  static engine::Task<std::shared_ptr<const City>> Load(Progress progress);
  // At once, on this thread.
  static std::shared_ptr<const City> Make(engine::Content& content);

  City(const LandData& land, const std::vector<const CityPart*>& parts);

  const CityPlan& Plan() const { return _plan; }
  const Area& Bounds() const { return _plan.terrain.Land().bounds; }

  // --- places ---
  // Throws KeyNotFound.
  const Place& Find(const std::string& name) const;
  std::vector<const Place*> FindAll(PlaceKind kind) const;
  const Place* Nearest(PlaceKind kind, Vec3 to) const;  // null when there is none

  // --- what is here? ---
  float GroundHeight(Vec2 p) const { return _plan.GroundHeight(p); }
  const Street* StreetAt(Vec2 p) const { return _plan.streets.Find(p, true); }
  const DistrictData* DistrictAt(Vec2 p) const { return _plan.DistrictAt(p); }
  Cover CoverAt(Vec2 p) const;  // what lies on top there
  bool IsWater(Vec2 p) const { return _plan.terrain.Height(p) < _plan.terrain.Land().seaSurface; }
  // In a yard or a zone that nobody may enter, or so near that he would end up in it.
  bool IsOffLimits(Vec2 p) const;
  // Dry ground without a house or a prop.
  bool IsFree(Vec2 p, float radius) const;

  const RoadGraph& Roads() const { return _roads; }
  // RoadGraph::FindPath on a worker: it ends in a later frame.
  engine::Task<std::vector<Vec3>> FindRoadPath(Vec3 from, Vec3 to, const RoadRules& rules = {}) const;

 private:
  CityPlan _plan;
  RoadGraph _roads;
  std::vector<Area> _offLimits;
};

}  // namespace world
