#pragma once
// Where everything stands: the description worked out into streets, blocks, houses, props and places. It holds no
// shapes and is the same every time.

#include <string>
#include <vector>

#include "engine/base/rng.h"
#include "game/world/city/city_data.h"
#include "game/world/city/free_roads.h"
#include "game/world/city/streets.h"
#include "game/world/city/terrain.h"

namespace world {

struct PlacedBuilding {
  std::string name;
  BuildingOrder order;
  Vec3 position;  // of the lot's middle on the ground
  float yaw = 0;  // degrees, multiples of 90
  Area area;      // of its walls on the map
  Vec3 ToWorld(Vec3 local) const { return position + Quat::Yaw(yaw) * local; }
};

struct PlacedProp {
  PropOrder order;
  Vec3 position;
  float yaw = 0, scale = 1;
  float room = 1.2f;  // metres around it in which nothing is scattered
};

struct Place {
  std::string name;
  PlaceKind kind = PlaceKind::StoryPoint;
  Vec3 position;  // on the ground
  float yaw = 0;
  int id = 0;
  float radius = 0;
  Vec2 size;
  float travel = 0;
  int count = 1;
  std::string what;
};

struct Block {
  std::string name;
  Area area;  // between the house fronts
  BlockData data;
};

struct CityPlan {
  using Parts = std::vector<const CityPart*>;
  CityPlan(const LandData& land, const Parts& parts);

  Terrain terrain;
  Streets streets;
  FreeRoads roads;
  std::vector<DistrictData> districts;
  std::vector<Block> blocks;
  std::vector<CoverData> covers;  // in the order in which they lie on one another
  std::vector<DrivewayData> driveways;
  std::vector<PromenadeData> promenades;
  std::vector<PlacedBuilding> buildings;
  std::vector<PlacedProp> props;
  std::vector<Place> places;
  std::vector<std::string> problems;  // what the description asks for and cannot have

  // Those whose middle lies in the area, in the order of their lists.
  std::vector<const PlacedBuilding*> BuildingsIn(const Area& area) const;
  std::vector<const PlacedProp*> PropsIn(const Area& area) const;
  // Those whose walls reach into it.
  std::vector<const PlacedBuilding*> BuildingsTouching(const Area& area) const;
  const DistrictData* DistrictAt(Vec2 p) const;

  // The ground itself, without what is built on it; where a road leads, its deck.
  float GroundHeight(Vec2 p) const;
  // Streets, pavements, covers and promenades, which lie level.
  bool IsLevel(Vec2 p) const;

 private:
  void Build(const Parts& parts);
  void LayStreets(const Parts& parts);
  void LayRoad(const RoadData& data);
  void LayBlocks(const Parts& parts);
  void SpreadBlocks(const Parts& parts);
  void AddBlock(const BlockData& data, Vec2 at, std::string name);
  void AddCover(const CoverData& cover);
  void PlaceBuildings(const Parts& parts);
  void PlaceBuilding(const BuildingData& data);
  void FillBlock(const Block& block);
  void NamePlaces(const Parts& parts);
  void PlaceProps(const Parts& parts, bool scattered);
  void PlaceProps(const PropData& data, uint64_t seed);
  void Plant(const Block& block);
  void FurnishStreets();
  void LightBridges();
  void FurnishPromenade(const PromenadeData& promenade);
  void AddProp(const PropData& data, Vec2 at, float yaw, engine::Rng& random);
  void CloseSlits(size_t first);
  void FindOpenSides();
  bool IsTaken(Area area, float margin) const;
  // Other props keep so much room around themselves.
  bool IsCrowded(Vec2 p, float room) const;
  void Keep(PlacedProp prop);
  // Nothing may block a place that somebody stands at or comes out of.
  bool IsPlace(Vec2 p, float reach) const;

  void Report(std::string problem) { problems.push_back(std::move(problem)); }

  GridIndex _buildingGrid{50}, _propGrid{20}, _coverGrid{100}, _placeGrid{50};
};

}  // namespace world
