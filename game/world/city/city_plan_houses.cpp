// How the blocks of the city are filled with houses.

#include <fmt/core.h>

#include "engine/base/rng.h"
#include "game/world/city/city_plan.h"
#include "game/world/city/name_seed.h"

namespace world {

using engine::Rng;

namespace {

constexpr uint32_t kWalls[] = {0xF2E3C6, 0xE8C9A0, 0xE6A78C, 0xB9D3C2, 0xA9C4DA, 0xE6B8B0, 0xCFC7E0};
constexpr uint32_t kRoofs[] = {0x8C4A3B, 0x8C4A3B, 0x5E6B78, 0x3F7F7A};
constexpr uint32_t kAccents[] = {0xD9573A, 0x3F7F7A, 0x2E7F8C, 0x8C4A3B, 0x6C5B7B, 0x2E86AB, 0xF7F3E8};
constexpr uint32_t kNeon[] = {0xFF5FA2, 0x42D9E8, 0xFFB347, 0x4FE0C0};
constexpr float kSlit = 2.6f;  // metres: a narrower gap between houses is closed
const char* const kShopSigns[] = {"FRESH", "SALON", "BOOKS",   "CAFE", "TOYS",  "SHOES", "MUSIC", "BAKERY",
                                  "PHOTO", "SURF",  "FLOWERS", "DELI", "GAMES", "TEA",   "BIKES", "SUSHI"};
const char* const kHotelSigns[] = {"HOTEL", "GRAND HOTEL", "PALACE", "HOTEL LUNA"};
const char* const kTowerSigns[] = {"NOVA", "ORBIT", "PIXEL", "VISTA", "RADIO 5", "ZENITH", "SOLAR", "METRO"};

template <size_t N>
Color Pick(Rng& random, const uint32_t (&colors)[N]) {
  return Color::Hex(colors[random.Range(0, int(N))]);
}

template <size_t N>
Color Pick(Rng& random, const std::vector<Color>& own, const uint32_t (&usual)[N]) {
  return own.empty() ? Pick(random, usual) : own[size_t(random.Range(0, int(own.size())))];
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

// In neon on the roof: every hotel's, and every third tower's. By the house's name, so that a new sign moves no house.
std::string RoofSignOf(const BuildingData& house) {
  const uint64_t seed = SeedOf(house.name);
  if (house.kind == "Hotel") return kHotelSigns[seed % std::size(kHotelSigns)];
  if (house.kind == "Tower" && seed % 3 == 0) return kTowerSigns[seed / 3 % std::size(kTowerSigns)];
  return {};
}

}  // namespace

void CityPlan::PlaceBuilding(const BuildingData& data) {
  Rng random(SeedOf(data.name + data.kind) ^ uint64_t(int(data.at.x) * 7919 + int(data.at.y)));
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

void CityPlan::FillBlock(const Block& block) {
  if (block.data.kind == BlockKind::Open || block.data.density <= 0) return;
  Rng random(SeedOf(block.name) + 17);
  Row row = RowOf(block.data.kind);
  if (!block.data.houses.empty()) row.kinds = block.data.houses;
  for (const std::string& kind : row.kinds) {
    if (!Recipes::FindBuilding(kind))
      return Report(fmt::format("block \"{}\": there is no kind \"{}\"", block.name, kind));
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
      house.sign =
          house.kind == "Shop" ? kShopSigns[random.Range(0, int(std::size(kShopSigns)))] : RoofSignOf(house);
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

}  // namespace world
