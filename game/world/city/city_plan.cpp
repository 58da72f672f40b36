#include "game/world/city/city_plan.h"

#include <fmt/core.h>

#include "engine/base/rng.h"

namespace world {

using engine::Rng;

namespace {

constexpr uint32_t kWalls[] = {0xF2E3C6, 0xE8C9A0, 0xE6A78C, 0xB9D3C2, 0xA9C4DA, 0xE6B8B0, 0xCFC7E0};
constexpr uint32_t kRoofs[] = {0x8C4A3B, 0x8C4A3B, 0x5E6B78, 0x3F7F7A};
constexpr uint32_t kAccents[] = {0xD9573A, 0x3F7F7A, 0x2E7F8C, 0x8C4A3B, 0x6C5B7B, 0x2E86AB, 0xF7F3E8};
constexpr uint32_t kNeon[] = {0xFF5FA2, 0x42D9E8, 0xFFB347, 0x4FE0C0};
constexpr float kSlit = 2.6f;   // metres: a narrower gap between houses is closed
constexpr float kMostRoom = 3;  // metres that a scattered prop asks for
const char* const kShopSigns[] = {"FRESH", "SALON", "BOOKS",   "CAFE", "TOYS",  "SHOES", "MUSIC", "BAKERY",
                                  "PHOTO", "SURF",  "FLOWERS", "DELI", "GAMES", "TEA",   "BIKES", "SUSHI"};

const char* const kFurniture[] = {"Bin",     "Bin",     "Bin",     "Planter",
                                  "Planter", "Hydrant", "MailBox", "StreetSign"};

template <size_t N>
Color Pick(Rng& random, const uint32_t (&colors)[N]) {
  return Color::Hex(colors[random.Range(0, int(N))]);
}

template <size_t N>
Color Pick(Rng& random, const std::vector<Color>& own, const uint32_t (&usual)[N]) {
  return own.empty() ? Pick(random, usual) : own[size_t(random.Range(0, int(own.size())))];
}

// FNV-1a: the same name gives the same street on every machine.
uint64_t Hash(const std::string& text) {
  uint64_t hash = 14695981039346656037ull;
  for (char c : text) hash = (hash ^ uint8_t(c)) * 1099511628211ull;
  return hash;
}

float YawOf(Facing facing) {
  switch (facing) {
    case Facing::North:
      return 0;
    case Facing::East:
      return 90;
    case Facing::South:
      return 180;
    default:
      return 270;
  }
}

// Metres around a place in which nothing grows or stands by chance: fights need room.
float OpenGroundOf(const Place& place) {
  bool isArena = place.kind == PlaceKind::Rampage || place.kind == PlaceKind::Invasion ||
                 place.kind == PlaceKind::EggNest || place.kind == PlaceKind::RaceMeeting ||
                 place.kind == PlaceKind::VerityAltar;
  return isArena ? place.radius : 0;
}

// How the houses of a kind of block stand.
struct Row {
  std::vector<std::string> kinds;
  Vec2 width, depth;  // least and most, metres
  float setback = 0, gap = 0;
};
Row RowOf(BlockKind kind) {
  switch (kind) {
    case BlockKind::Shops:
      return {{"Shop", "Shop", "Shop", "TownHouse"}, {10, 15}, {13, 14}};
    case BlockKind::Villas:
      return {{"Villa"}, {11, 14}, {10, 12}, 5, 6};
    case BlockKind::Flats:
      return {{"Flats", "Flats", "TownHouse"}, {16, 24}, {13, 15}, 0, 3};
    case BlockKind::Towers:
      return {{"Tower"}, {18, 26}, {18, 22}, 1, 6};
    case BlockKind::Warehouses:
      return {{"Warehouse"}, {22, 34}, {18, 24}, 2, 5};
    default:
      return {{"TownHouse", "TownHouse", "Shop"}, {9, 14}, {12, 14}};
  }
}

}  // namespace

CityPlan::CityPlan(const LandData& land, const std::vector<const CityPart*>& parts) : terrain(land) {
  Build(parts);
}

void CityPlan::Build(const std::vector<const CityPart*>& parts) {
  auto report = [this](std::string what) { problems.push_back(std::move(what)); };
  std::vector<StreetData> allStreets;
  for (const CityPart* part : parts) {
    allStreets.insert(allStreets.end(), part->streets.begin(), part->streets.end());
    districts.insert(districts.end(), part->districts.begin(), part->districts.end());
    driveways.insert(driveways.end(), part->driveways.begin(), part->driveways.end());
    promenades.insert(promenades.end(), part->promenades.begin(), part->promenades.end());
  }
  streets = Streets(allStreets, report);
  for (const Street& street : streets.All()) terrain.KeepFlat(street.Road(street.pavement));
  for (const CityPart* part : parts) {
    for (const RoadData& data : part->roads) LayRoad(data);
  }

  auto add = [&](const BlockData& data, Vec2 at, std::string name) {
    Block block{std::move(name), data.lot.IsEmpty() ? streets.BlockAround(at) : data.lot, data};
    AddCover({data.ground, block.area});
    blocks.push_back(std::move(block));
  };
  for (const CityPart* part : parts) {
    for (const BlockData& data : part->blocks) {
      if (!data.area.IsEmpty()) continue;
      if (data.lot.IsEmpty() && streets.Find(data.at, true)) {
        report(fmt::format("{}: block \"{}\" stands on a street", part->Key(), data.name));
      } else {
        add(data, data.at, data.name);
      }
    }
  }
  // Then whole areas of them.
  for (const CityPart* part : parts) {
    for (const BlockData& data : part->blocks) {
      constexpr float step = 50;
      for (float z = data.area.z0 + step / 2; z < data.area.z1; z += step) {
        for (float x = data.area.x0 + step / 2; x < data.area.x1; x += step) {
          bool isKnown = streets.Find({x, z}, true) != nullptr;
          for (const Block& block : blocks) isKnown |= block.area.Contains({x, z});
          if (!isKnown) add(data, {x, z}, fmt::format("{} {:.0f} {:.0f}", data.name, x, z));
        }
      }
    }
  }
  for (const CityPart* part : parts) {
    for (const CoverData& cover : part->covers) AddCover(cover);
    for (const BuildingData& data : part->buildings) {
      if (!Recipes::FindBuilding(data.kind)) {
        report(
            fmt::format("{}: building \"{}\": there is no kind \"{}\"", part->Key(), data.name, data.kind));
        continue;
      }
      PlaceBuilding(data);
    }
  }
  const size_t given = buildings.size();
  for (const Block& block : blocks) FillBlock(block);
  CloseSlits(given);
  FindOpenSides();

  for (const CityPart* part : parts) {
    for (const PlaceData& p : part->places) {
      Place place{p.name,  p.kind, {p.at.x, p.height, p.at.y}, p.yaw, p.id, p.radius, p.size, p.travel,
                  p.count, p.what};
      if (p.height == kOnTheGround) place.position.y = GroundHeight(p.at);
      for (const Place& other : places) {
        if (other.name == place.name)
          report(fmt::format("{}: two places are called \"{}\"", part->Key(), p.name));
        if (other.kind == place.kind && other.id == place.id &&
            (place.id != 0 || place.kind == PlaceKind::RespawnPoint)) {
          report(fmt::format("{}: the places \"{}\" and \"{}\" have the same id", part->Key(), other.name,
                             p.name));
        }
      }
      _placeGrid.Add(int(places.size()), Area::Around(p.at, {}).Grown(OpenGroundOf(place)));
      places.push_back(std::move(place));
    }
  }

  // What has a place of its own comes first; the rest is scattered around it.
  for (bool scattered : {false, true}) {
    for (const CityPart* part : parts) {
      for (const PropData& data : part->props) {
        if ((data.count > 0) != scattered) continue;
        if (!Recipes::FindProp(data.kind)) {
          report(fmt::format("{}: there is no kind of prop \"{}\"", part->Key(), data.kind));
          continue;
        }
        // What others add to the city changes little here.
        PlaceProps(data, Hash(fmt::format("{} {} {} {} {}", data.kind, data.at.x, data.at.y, data.area.x0,
                                          data.area.z0)));
      }
    }
  }
  for (const Block& block : blocks) Plant(block);
  FurnishStreets();
  LightBridges();
  for (const PromenadeData& promenade : promenades) FurnishPromenade(promenade);
}

void CityPlan::AddCover(const CoverData& cover) {
  terrain.KeepFlat(cover.area);
  _coverGrid.Add(int(covers.size()), cover.area);
  covers.push_back(cover);
}

void CityPlan::LayRoad(const RoadData& data) {
  if (data.points.size() < 2)
    return problems.push_back(fmt::format("road \"{}\": it needs two points", data.name));
  FreeRoad road(data, streets, [this](std::string what) { problems.push_back(std::move(what)); });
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

// --- houses -----------------------------------------------------------------------------------------------------------

void CityPlan::PlaceBuilding(const BuildingData& data) {
  Rng random(Hash(data.name + data.kind) ^ uint64_t(int(data.at.x) * 7919 + int(data.at.y)));
  PlacedBuilding building;
  building.name = data.name;
  BuildingOrder& order = building.order;
  order.kind = data.kind, order.size = data.size, order.floors = data.floors, order.sign = data.sign;
  order.seed = random.Next();
  auto choose = [](Color given, Color drawn) { return given.a > 0 ? given : drawn; };
  const DistrictData plain, *district = DistrictAt(data.at);
  if (!district) district = &plain;
  order.wall = choose(data.wall, Pick(random, district->walls, kWalls));
  order.roof = choose(data.roof, Pick(random, district->roofs, kRoofs));
  order.accent = choose(data.accent, Pick(random, district->accents, kAccents));
  order.neon = choose(data.neon, Pick(random, kNeon));
  building.yaw = YawOf(data.faces);
  building.position = {data.at.x, data.height == kOnTheGround ? Terrain::kLevel : data.height, data.at.y};
  bool turned = data.faces == Facing::East || data.faces == Facing::West;
  building.area = Area::Around(data.at, turned ? Vec2(data.size.y, data.size.x) : data.size);
  _buildingGrid.Add(int(buildings.size()), building.area.Grown(2 * kSlit));
  buildings.push_back(std::move(building));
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

void CityPlan::FillBlock(const Block& block) {
  if (block.data.kind == BlockKind::Open || block.data.density <= 0) return;
  Rng random(Hash(block.name) + 17);
  Row row = RowOf(block.data.kind);
  if (!block.data.houses.empty()) row.kinds = block.data.houses;
  for (const std::string& kind : row.kinds) {
    if (!Recipes::FindBuilding(kind))
      return problems.push_back(fmt::format("block \"{}\": there is no kind \"{}\"", block.name, kind));
  }
  const Area& a = block.area;
  // South and north rows run from corner to corner, the others between them.
  for (Facing side : block.data.rows) {
    bool alongX = side == Facing::South || side == Facing::North;
    float inset = alongX ? row.setback : row.depth.y + row.setback + (row.gap > 0 ? row.gap : 0);
    float from = (alongX ? a.x0 : a.z0) + inset, to = (alongX ? a.x1 : a.z1) - inset;
    for (float at = from; at < to - row.width.x;) {
      float width = std::floor(random.Range(row.width.x, row.width.y) * 2) / 2;
      float depth = std::floor(random.Range(row.depth.x, row.depth.y) * 2) / 2;
      if (to - (at + width) < row.width.x * 0.6f)
        width = std::min(to - at, row.width.y * 1.25f);  // no slits left
      float s = row.setback;
      Area lot;
      switch (side) {
        case Facing::South:
          lot = {at, a.z0 + s, at + width, a.z0 + s + depth};
          break;
        case Facing::North:
          lot = {at, a.z1 - s - depth, at + width, a.z1 - s};
          break;
        case Facing::West:
          lot = {a.x0 + s, at, a.x0 + s + depth, at + width};
          break;
        default:
          lot = {a.x1 - s - depth, at, a.x1 - s, at + width};
          break;
      }
      if (!random.Chance(block.data.density)) {
        at += random.Range(5.0f, 8.0f);  // a passage into the yard
        continue;
      }
      if (IsTaken(lot, row.gap * 0.5f)) {
        at += 1;
        continue;
      }
      BuildingData house;
      house.kind = row.kinds[size_t(random.Range(0, int(row.kinds.size())))];
      house.name = fmt::format("{} {:.0f} {:.0f}", block.name, lot.Center().x, lot.Center().y);
      house.at = lot.Center(), house.size = {width, depth}, house.faces = side;
      house.floors = random.Range(block.data.floors[0], block.data.floors[1] + 1);
      if (house.kind == "Shop") house.sign = kShopSigns[random.Range(0, int(std::size(kShopSigns)))];
      PlaceBuilding(house);
      at += width + row.gap;
    }
  }
}

// Where two houses nearly touch, the second grows to the first: nobody squeezes in between.
void CityPlan::CloseSlits(size_t first) {
  for (size_t i = first; i < buildings.size(); ++i) {
    PlacedBuilding& house = buildings[i];
    for (int side = 0; side < 4; ++side) {  // north, east, south, west
      Area strip = house.area, reach = house.area;
      float least = kSlit;
      for (const PlacedBuilding* other : BuildingsTouching(house.area.Grown(kSlit))) {
        const Area &a = house.area, &o = other->area;
        bool beside =
            side & 1 ? o.z0 < a.z1 - 0.2f && o.z1 > a.z0 + 0.2f : o.x0 < a.x1 - 0.2f && o.x1 > a.x0 + 0.2f;
        float gap = side == 0 ? o.z0 - a.z1 : side == 1 ? o.x0 - a.x1 : side == 2 ? a.z0 - o.z1 : a.x0 - o.x1;
        if (beside && gap > 0.01f && gap < least) least = gap;
      }
      if (least == kSlit) continue;
      switch (side) {
        case 0:
          strip.z0 = house.area.z1, strip.z1 = reach.z1 += least;
          break;
        case 1:
          strip.x0 = house.area.x1, strip.x1 = reach.x1 += least;
          break;
        case 2:
          strip.z1 = house.area.z0, strip.z0 = reach.z0 -= least;
          break;
        default:
          strip.x1 = house.area.x0, strip.x0 = reach.x0 -= least;
          break;
      }
      if (IsTaken(strip.Grown(-0.02f), 0)) continue;
      house.area = reach;
      house.position.x = reach.Center().x, house.position.z = reach.Center().y;
      bool turned = int(house.yaw / 90 + 0.5f) & 1;
      house.order.size = turned ? Vec2(reach.Depth(), reach.Width()) : Vec2(reach.Width(), reach.Depth());
    }
  }
}

void CityPlan::FindOpenSides() {
  for (PlacedBuilding& building : buildings) {
    uint8_t open = kAllSides;
    const Area& a = building.area;
    for (const PlacedBuilding* other : BuildingsTouching(a.Grown(1))) {
      if (other == &building || other->order.floors < building.order.floors) continue;
      const Area& o = other->area;
      // The neighbour must hide the whole wall. Sides of the map: 0 north, 1 east, 2 south, 3 west.
      bool coversX = o.x0 <= a.x0 + 0.5f && o.x1 >= a.x1 - 0.5f,
           coversZ = o.z0 <= a.z0 + 0.5f && o.z1 >= a.z1 - 0.5f;
      int side = -1;
      if (coversX && std::fabs(o.z0 - a.z1) < 0.5f) side = 0;
      if (coversZ && std::fabs(o.x0 - a.x1) < 0.5f) side = 1;
      if (coversX && std::fabs(o.z1 - a.z0) < 0.5f) side = 2;
      if (coversZ && std::fabs(o.x1 - a.x0) < 0.5f) side = 3;
      if (side >= 0) open &= uint8_t(~(1 << ((side - int(building.yaw / 90) + 4) & 3)));
    }
    building.order.openSides = open;
  }
}

// --- props ------------------------------------------------------------------------------------------------------------

void CityPlan::AddProp(const PropData& data, Vec2 at, float yaw, Rng& random) {
  PlacedProp prop;
  prop.order.kind = data.kind;
  int variants = std::max(1, Recipes::PropVariants(data.kind)), drawn = random.Range(0, variants);
  prop.order.variant = data.variant >= 0 ? data.variant % variants : drawn;
  prop.order.color = data.color;
  prop.scale = random.Range(data.scale.x, data.scale.y);
  float anyYaw = random.Range(0.0f, 360.0f);
  prop.yaw = data.anyYaw ? anyYaw : yaw;
  prop.room = data.room;
  prop.position = {at.x, data.height == kOnTheGround ? GroundHeight(at) : data.height, at.y};
  if (data.height == kOnTheGround && roads.Touches(Area::Around(at, {}), 2.5f))
    return;  // rows leave a gap for a road
  // On a slope it sinks until its lower side stands on the ground.
  if (data.count > 0 && data.height == kOnTheGround && !terrain.IsLevelAround(at, 0)) {
    for (Vec2 side : {Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1)}) {
      prop.position.y = std::min(prop.position.y, GroundHeight(at + side * prop.scale));
    }
  }
  Keep(std::move(prop));
}

void CityPlan::Keep(PlacedProp prop) {
  _propGrid.Add(int(props.size()), Area::Around({prop.position.x, prop.position.z}, {}).Grown(prop.room));
  props.push_back(std::move(prop));
}

void CityPlan::PlaceProps(const PropData& data, uint64_t seed) {
  Rng random(seed);
  if (data.count > 0) {
    for (int i = 0, tries = 0; i < data.count && tries < data.count * 20; ++tries) {
      Vec2 at(random.Range(data.area.x0, data.area.x1), random.Range(data.area.z0, data.area.z1));
      if (IsTaken(Area::Around(at, {2, 2}), 0.5f) || IsPlace(at, 3) || IsCrowded(at, data.room)) continue;
      if (data.height == kOnTheGround &&
          (streets.Find(at, true) || terrain.Inland(at) < data.inland || terrain.IsSteep(at)))
        continue;
      AddProp(data, at, data.yaw, random);
      ++i;
    }
  } else if (data.every > 0) {
    float length = Vec2::Distance(data.at, data.to);
    Vec2 way = (data.to - data.at).Normalized();
    for (float s = 0; s <= length + 0.01f; s += data.every)
      AddProp(data, data.at + way * s, data.yaw, random);
  } else {
    AddProp(data, data.at, data.yaw, random);
  }
}

bool CityPlan::IsCrowded(Vec2 p, float room) const {
  room = std::min(room, kMostRoom);
  return _propGrid.Any(Area::Around(p, {}).Grown(room), [&](int index) {
    const PlacedProp& other = props[size_t(index)];
    return Vec2::Distance({other.position.x, other.position.z}, p) < room + other.room;
  });
}

void CityPlan::Plant(const Block& block) {
  Rng random(Hash(block.name) + 99);
  if (!Recipes::FindProp(block.data.tree)) {
    return problems.push_back(
        fmt::format("block \"{}\": there is no kind of prop \"{}\"", block.name, block.data.tree));
  }
  PropData tree{.kind = block.data.tree, .anyYaw = true, .scale = {0.85f, 1.15f}};
  for (int i = 0, tries = 0; i < block.data.trees && tries < 200; ++tries) {
    Vec2 at(random.Range(block.area.x0 + 3, block.area.x1 - 3),
            random.Range(block.area.z0 + 3, block.area.z1 - 3));
    if (IsTaken(Area::Around(at, {1, 1}), 2.5f) || IsPlace(at, 2.5f) || IsCrowded(at, 1)) continue;
    AddProp(tree, at, 0, random);
    ++i;
  }
  bool isFinished =
      block.data.area.IsEmpty() && block.area.Width() * block.area.Depth() < 14000;  // and no vast field
  if (block.data.ground != Cover::Grass || !isFinished) return;
  // The lawn: a tuft here and there.
  constexpr float squareMetres = 22;
  PropData tuft{.kind = "Tuft", .anyYaw = true, .scale = {0.8f, 1.5f}, .room = 0.2f};
  for (int i = int(block.area.Width() * block.area.Depth() / squareMetres); i > 0; --i) {
    Vec2 at(random.Range(block.area.x0 + 1, block.area.x1 - 1),
            random.Range(block.area.z0 + 1, block.area.z1 - 1));
    if (!IsTaken(Area::Around(at, {0.6f, 0.6f}), 0) && !IsCrowded(at, 0.2f)) AddProp(tuft, at, 0, random);
  }
}

void CityPlan::FurnishStreets() {
  auto isDriveway = [this](Vec2 p) {
    for (const DrivewayData& driveway : driveways) {
      if (Vec2::Distance(driveway.at, p) < driveway.width / 2 + 2) return true;
    }
    return false;
  };
  // What somebody has placed by hand keeps its room.
  auto isTaken = [this, given = props.size()](Vec2 p) {
    constexpr float room = 2.2f;
    return _propGrid.Any(Area::Around(p, {}).Grown(room), [&](int index) {
      Vec3 other = props[size_t(index)].position;
      return size_t(index) < given && Vec2::Distance({other.x, other.z}, p) < room;
    });
  };
  for (const Stretch& stretch : streets.Stretches()) {
    const Street& street = streets.All()[size_t(stretch.street)];
    Vec2 from = streets.Junctions()[size_t(stretch.from)].at, to = streets.Junctions()[size_t(stretch.to)].at;
    float length = Vec2::Distance(from, to), side = street.halfWidth + 0.8f;
    Vec2 way = (to - from) / length, right(way.y, -way.x);
    Rng random(Hash(fmt::format("{} {} {}", street.name, from.x, from.y)));
    for (int hand = -1; hand <= 1; hand += 2) {
      // Props look at the street: their z points to it.
      Vec2 look = right * float(-hand);
      float yaw = std::atan2(look.x, look.y) * engine::kRadToDeg;
      // A traffic light beside the line where one stops, for those who come to this end. Nobody obeys it.
      constexpr float stopLine = 5.4f;
      const Junction& ahead = streets.Junctions()[size_t(hand > 0 ? stretch.to : stretch.from)];
      float reach = (street.alongX ? ahead.half.x : ahead.half.y) + stopLine;
      Vec2 light = from + way * (hand > 0 ? length - reach : reach) + right * (side * float(hand));
      if (ahead.Count() > 2 && terrain.Inland(light) > 20 && !isDriveway(light) && !IsPlace(light, 2)) {
        Vec2 back = way * float(-hand);
        AddProp({.kind = "TrafficLight"}, light, std::atan2(back.x, back.y) * engine::kRadToDeg, random);
      }
      int step = 0;
      for (float s = hand > 0 ? 18.0f : 24.0f; s < length - 15; s += 6.25f, ++step) {
        Vec2 at = from + way * s + right * (side * float(hand));
        float beach = terrain.Inland(at);
        if (isDriveway(at) || beach < 20 || IsPlace(at, 2) || isTaken(at)) continue;
        bool promenade = false;
        for (auto& p : promenades) promenade |= p.area.Grown(1).Contains(at);
        PropData data;
        float shift = 0;
        switch (step % 4) {
          case 0:
            data.kind = "StreetLamp";
            break;
          case 2:
            data.kind = promenade ? "Palm" : "StreetTree", data.anyYaw = true, data.scale = {0.9f, 1.1f};
            break;
          default:
            if (random.Chance(0.7f)) continue;
            data.kind = kFurniture[random.Range(0, int(std::size(kFurniture)))];
            shift = data.kind == "Planter" ? 0.1f : 0;
        }
        AddProp(data, at + right * (shift * float(hand)), yaw, random);
      }
    }
  }
}

// Lamps stand on the walls, left and right in turn.
void CityPlan::LightBridges() {
  constexpr float spacing = 22;  // metres
  for (const FreeRoad& road : roads.All()) {
    float hand = 1;
    for (float along = spacing; road.IsBridge() && along < road.Length() - spacing;
         along += spacing, hand = -hand) {
      Station station = road.At(along);
      Vec3 at = station.Beside(hand * (station.halfWidth + 0.3f)), look = station.at - at;
      Keep({.order = {.kind = "StreetLamp"},
            .position = at,
            .yaw = std::atan2(look.x, look.z) * engine::kRadToDeg});
    }
  }
}

void CityPlan::FurnishPromenade(const PromenadeData& promenade) {
  const Area& a = promenade.area;
  auto isStep = [&](float z, float reach) {
    for (float step : promenade.steps) {
      if (std::fabs(step - z) < reach) return true;
    }
    return false;
  };
  Rng random(uint64_t(a.z0 * 10 + 100000));
  // Pieces of 4 m; a gap of 4 m at the steps, which lie on the same grid.
  for (float z = a.z0 + 2; z <= a.z1 - 2 + 0.01f; z += 4) {
    bool atPier = false;
    for (const PlacedBuilding& building : buildings) {
      atPier |= building.order.kind == "Pier" && building.area.Grown(0.5f).Contains({a.x0, z});
    }
    if (atPier) continue;
    PropData data;
    if (isStep(z, 2)) {
      data.kind = "BeachSteps";
    } else {
      data.kind = "Balustrade";
    }
    AddProp(data, {a.x0 + (data.kind == "BeachSteps" ? 0.0f : 0.25f), z}, 270, random);
  }
  // Lamps in an unbroken row, with strings of coloured bulbs between them.
  constexpr float spacing = 18;
  for (float z = a.z0 + 6; z + spacing < a.z1; z += spacing) {
    AddProp({.kind = "StreetLamp"}, {a.x0 + 3, z}, 90, random);
    AddProp({.kind = "BulbString"}, {a.x0 + 3, z + spacing / 2}, 270, random);
    float middle = z + spacing / 2;
    for (float side : {-4.5f, 4.5f}) {
      if (!isStep(middle + side, 2.5f)) {
        AddProp({.kind = "Palm", .anyYaw = true, .scale = {0.92f, 1.15f}}, {a.x0 + 5.5f, middle + side}, 0,
                random);
      }
    }
    if (isStep(middle, 4)) continue;
    AddProp({.kind = "Bench"}, {a.x0 + 1.6f, middle}, 270, random);
    if (random.Chance(0.5f)) AddProp({.kind = "Bin"}, {a.x0 + 1.6f, middle + 2}, 270, random);
  }
}

}  // namespace world
