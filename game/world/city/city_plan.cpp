#include "game/world/city/city_plan.h"

#include <fmt/core.h>

#include "game/world/city/name_seed.h"

namespace world {

namespace {

// Metres around a place in which nothing grows or stands by chance: fights need room.
float OpenGroundOf(const Place& place) {
  bool isArena = place.kind == PlaceKind::Rampage || place.kind == PlaceKind::Invasion ||
                 place.kind == PlaceKind::EggNest || place.kind == PlaceKind::RaceMeeting ||
                 place.kind == PlaceKind::VerityAltar;
  return isArena ? place.radius : 0;
}

}  // namespace

CityPlan::CityPlan(const LandData& land, const Parts& parts) : terrain(land) { Build(parts); }

// Each step stands on those before it.
void CityPlan::Build(const Parts& parts) {
  LayStreets(parts);
  LayBlocks(parts);
  SpreadBlocks(parts);
  PlaceBuildings(parts);
  NamePlaces(parts);
  // What has a place of its own comes first; the rest is scattered around it.
  PlaceProps(parts, false);
  PlaceProps(parts, true);
  for (const Block& block : blocks) Plant(block);
  FurnishStreets();
  LightBridges();
  for (const PromenadeData& promenade : promenades) FurnishPromenade(promenade);
}

void CityPlan::LayStreets(const Parts& parts) {
  std::vector<StreetData> all;
  for (const CityPart* part : parts) {
    all.insert(all.end(), part->streets.begin(), part->streets.end());
    districts.insert(districts.end(), part->districts.begin(), part->districts.end());
    driveways.insert(driveways.end(), part->driveways.begin(), part->driveways.end());
    promenades.insert(promenades.end(), part->promenades.begin(), part->promenades.end());
  }
  streets = Streets(all, [this](std::string what) { Report(std::move(what)); });
  for (const Street& street : streets.All()) terrain.KeepFlat(street.Road(street.pavement));
  for (const CityPart* part : parts) {
    for (const RoadData& data : part->roads) LayRoad(data);
  }
}

void CityPlan::LayRoad(const RoadData& data) {
  if (data.points.size() < 2) return Report(fmt::format("road \"{}\": it needs two points", data.name));
  FreeRoad road(data, streets, [this](std::string what) { Report(std::move(what)); });
  if (!road.IsBridge()) {
    constexpr float step = 8, verge = 7;  // metres
    std::vector<Vec3> bed;
    for (float along = 0; along < road.Length(); along += step) {
      Vec3 at = road.At(along).at;
      bed.push_back({at.x, std::max(at.y - FreeRoad::kAboveLand, Terrain::kLevel), at.z});
    }
    terrain.Follow(bed, data.halfWidth + verge);
  }
  roads.Add(std::move(road));
}

void CityPlan::AddBlock(const BlockData& data, Vec2 at, std::string name) {
  Block block{std::move(name), data.lot.IsEmpty() ? streets.BlockAround(at) : data.lot, data};
  AddCover({data.ground, block.area});
  blocks.push_back(std::move(block));
}

void CityPlan::LayBlocks(const Parts& parts) {
  for (const CityPart* part : parts) {
    for (const BlockData& data : part->blocks) {
      if (!data.area.IsEmpty()) continue;
      if (data.lot.IsEmpty() && streets.Find(data.at, true)) {
        Report(fmt::format("{}: block \"{}\" stands on a street", part->Key(), data.name));
      } else {
        AddBlock(data, data.at, data.name);
      }
    }
  }
}

// Whole areas of blocks, around those that have a description of their own.
void CityPlan::SpreadBlocks(const Parts& parts) {
  constexpr float step = 50;  // metres
  auto isKnown = [&](Vec2 at) {
    return streets.Find(at, true) ||
           std::ranges::any_of(blocks, [at](const Block& block) { return block.area.Contains(at); });
  };
  for (const CityPart* part : parts) {
    for (const BlockData& data : part->blocks) {
      for (float z = data.area.z0 + step / 2; z < data.area.z1; z += step) {
        for (float x = data.area.x0 + step / 2; x < data.area.x1; x += step) {
          if (!isKnown({x, z})) AddBlock(data, {x, z}, fmt::format("{} {:.0f} {:.0f}", data.name, x, z));
        }
      }
    }
  }
}

void CityPlan::PlaceBuildings(const Parts& parts) {
  for (const CityPart* part : parts) {
    for (const CoverData& cover : part->covers) AddCover(cover);
    for (const BuildingData& data : part->buildings) {
      if (Recipes::FindBuilding(data.kind)) {
        PlaceBuilding(data);
      } else {
        Report(
            fmt::format("{}: building \"{}\": there is no kind \"{}\"", part->Key(), data.name, data.kind));
      }
    }
  }
  const size_t given = buildings.size();
  for (const Block& block : blocks) FillBlock(block);
  CloseSlits(given);
  FindOpenSides();
}

void CityPlan::NamePlaces(const Parts& parts) {
  for (const CityPart* part : parts) {
    for (const PlaceData& p : part->places) {
      Place place{p.name,  p.kind, {p.at.x, p.height, p.at.y}, p.yaw, p.id, p.radius, p.size, p.travel,
                  p.count, p.what};
      if (p.height == kOnTheGround) place.position.y = GroundHeight(p.at);
      for (const Place& other : places) {
        if (other.name == place.name)
          Report(fmt::format("{}: two places are called \"{}\"", part->Key(), p.name));
        if (other.kind == place.kind && other.id == place.id &&
            (place.id != 0 || place.kind == PlaceKind::RespawnPoint)) {
          Report(fmt::format("{}: the places \"{}\" and \"{}\" have the same id", part->Key(), other.name,
                             p.name));
        }
      }
      _placeGrid.Add(int(places.size()), Area::Around(p.at, {}).Grown(OpenGroundOf(place)));
      places.push_back(std::move(place));
    }
  }
}

void CityPlan::PlaceProps(const Parts& parts, bool scattered) {
  for (const CityPart* part : parts) {
    for (const PropData& data : part->props) {
      if ((data.count > 0) != scattered) continue;
      if (!Recipes::FindProp(data.kind)) {
        Report(fmt::format("{}: there is no kind of prop \"{}\"", part->Key(), data.kind));
        continue;
      }
      // What others add to the city changes little here.
      PlaceProps(data, SeedOf(fmt::format("{} {} {} {} {}", data.kind, data.at.x, data.at.y, data.area.x0,
                                          data.area.z0)));
    }
  }
}

void CityPlan::AddCover(const CoverData& cover) {
  terrain.KeepFlat(cover.area);
  _coverGrid.Add(int(covers.size()), cover.area);
  covers.push_back(cover);
}

std::vector<const PlacedBuilding*> CityPlan::BuildingsTouching(const Area& area) const {
  std::vector<const PlacedBuilding*> found;
  for (int index : _buildingGrid.Near(area)) {
    if (buildings[size_t(index)].area.Overlaps(area)) found.push_back(&buildings[size_t(index)]);
  }
  return found;
}

std::vector<const PlacedBuilding*> CityPlan::BuildingsIn(const Area& area) const {
  std::vector<const PlacedBuilding*> found = BuildingsTouching(area);
  std::erase_if(found,
                [&](const PlacedBuilding* building) { return !area.Contains(building->area.Center()); });
  return found;
}

std::vector<const PlacedProp*> CityPlan::PropsIn(const Area& area) const {
  std::vector<const PlacedProp*> found;
  for (int index : _propGrid.Near(area)) {
    const PlacedProp& prop = props[size_t(index)];
    if (area.Contains({prop.position.x, prop.position.z})) found.push_back(&prop);
  }
  return found;
}

const DistrictData* CityPlan::DistrictAt(Vec2 p) const {
  auto found = std::ranges::find_if(districts,
                                    [&](const DistrictData& district) { return district.area.Contains(p); });
  return found == districts.end() ? nullptr : &*found;
}

bool CityPlan::IsLevel(Vec2 p) const {
  if (streets.Find(p, true)) return true;
  if (_coverGrid.Any(Area::Around(p, {}), [&](int index) { return covers[size_t(index)].area.Contains(p); }))
    return true;
  for (const PromenadeData& promenade : promenades) {
    if (promenade.area.Contains(p)) return true;
  }
  return false;
}

float CityPlan::GroundHeight(Vec2 p) const {
  if (std::optional<float> deck = roads.DeckHeight(p)) return *deck;
  if (streets.Find(p) || streets.IsCutCorner(p)) return 0;
  return IsLevel(p) ? Terrain::kLevel : terrain.Height(p);
}

bool CityPlan::IsTaken(Area area, float margin) const {
  Area grown = area.Grown(margin);
  if (_buildingGrid.Any(grown, [&](int index) { return buildings[size_t(index)].area.Overlaps(grown); }))
    return true;
  // Squares, car parks and paths that somebody drew stay free; the blocks' own ground comes before them.
  auto isDrawn = [&](int index) {
    return size_t(index) >= blocks.size() && covers[size_t(index)].area.Overlaps(area);
  };
  if (_coverGrid.Any(area, isDrawn)) return true;
  for (const DrivewayData& driveway : driveways) {
    if (Area::Around(driveway.at, {driveway.width, driveway.width}).Grown(6).Overlaps(area)) return true;
  }
  constexpr float verge = 5;  // metres
  return roads.Touches(area, verge);
}

bool CityPlan::IsPlace(Vec2 p, float reach) const {
  return _placeGrid.Any(Area::Around(p, {}).Grown(reach), [&](int index) {
    const Place& place = places[size_t(index)];
    return Vec2::Distance({place.position.x, place.position.z}, p) < reach + OpenGroundOf(place);
  });
}

}  // namespace world
